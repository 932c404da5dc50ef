/*
 * Puts questions to a static Java class through one helper, Ask, and turns a missing or failed
 * answer into 0.
 */
#include "telemetry/AndroidDeviceInfo.h"

#include "engine/phone/JavaObject.h"

using Engine::JavaObject;

namespace {

enum class Wants { Nothing, Activity };

// The Java class, the activity and the call are all reached inside the try block, so an exception
// from any of them ends as an empty value. The getters below turn that into 0 with value_or.
Engine::Value Ask(std::string_view question, Wants wants) {
  try {
    JavaObject::Arguments arguments;
    if (wants == Wants::Activity) arguments.push_back(JavaObject::Activity());
    return JavaObject::Class("com.mavo.corvlib.AndroidDeviceInfo").Call(question, arguments);
  } catch (const std::exception&) {
    return {};
  }
}

}  // namespace

void AndroidDeviceInfo::RegisterTempEvent() {
  Ask("RegisterTempEvent", Wants::Activity);
}
void AndroidDeviceInfo::StartGetPssThread() {
  Ask("StartGetPssThread", Wants::Nothing);
}
int32_t AndroidDeviceInfo::GetPSS() {
  return Ask("GetPSS", Wants::Activity).AsInt32().value_or(0);
}
float AndroidDeviceInfo::GetCPUTemp() {
  return Ask("GetCPUTemp", Wants::Activity).AsFloat().value_or(0);
}
int64_t AndroidDeviceInfo::GetRxBytes() {
  return Ask("GetRxBytes", Wants::Nothing).AsInt64().value_or(0);
}
int64_t AndroidDeviceInfo::GetTxBytes() {
  return Ask("GetTxBytes", Wants::Nothing).AsInt64().value_or(0);
}
