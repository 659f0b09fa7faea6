#include "platform/clients/IAdMediation.h"

namespace {

class DesktopAdMediation : public IAdMediation {
public:
    void SetMetaData(const std::string& key, const std::string& value) override { NoteCall("Adverts", key + " is " + value); }
};

}

std::shared_ptr<IAdMediation> IAdMediation::MakeForDesktop() { return std::make_shared<DesktopAdMediation>(); }
