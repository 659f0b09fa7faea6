#pragma once
// The service that chooses between advert networks. The desktop has no adverts of it; it only hears what may be done with data.
#include "platform/clients/OutsideService.h"
#include <string>

class IAdMediation : public OutsideService<IAdMediation> {
public:
    static std::shared_ptr<IAdMediation> MakeForDesktop();
    virtual void SetMetaData(const std::string& key, const std::string& value) = 0;
};
