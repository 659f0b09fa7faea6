#include "server/requests/GetGameParamsLogic.h"
#include "app/device/Device.h"
#include "gamedata/ServerGameParams.h"
#include "server/DeviceReport.h"

void GetGameParamsLogic::GetData(ZT::DictWriter& writer)
{
    DeviceReport::AddIdentity(writer.GetHashtable());
    ServerGameParams::Instance()->SerialiseDataVersions("data_versions", writer);
    writer.Serialise("device_model", Device::Instance().GetDeviceModel());
    DeviceReport::AddPlace(writer.GetHashtable());
}
