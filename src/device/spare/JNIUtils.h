#pragma once
#include "device/DeviceBase.h"

namespace ZT {

struct JNIUtils {
    static constexpr bool RunningOnAndroid() { return DeviceBase::PLATFORM == "Android"; } // whose services could then be asked
};

}
