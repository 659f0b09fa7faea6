#pragma once
// Stands on a screen and copies the values of a data bucket into the variable scratch: when the screen comes or gets the focus, and whenever
// the bucket changes.
#include "engine/core/Component.h"
#include <memory>
#include <string>
#include <vector>

class ServerDataBucket;

class SetVariableScratchFromDataBucket : public engine::Component {
public:
    void OnEnable() override;
    void OnDisable() override;

private:
    std::string BucketId() const;
    void UpdateScratch();
    void OnTransitionInStarted();
    void OnBucketUpdated(std::shared_ptr<ServerDataBucket> bucket);

    std::string m_bucketId;
    std::string m_appendScratchVariableId;  // whose value stands behind the id
    std::vector<std::string> m_path;        // to the object within the bucket's data
    std::vector<std::string> m_variableIds; // none: all of them
    bool m_updateOnEnable = false;
    static const bool g_described;
};
