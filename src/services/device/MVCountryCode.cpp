/*
 * Asks a Java class for the country code and turns both a null answer and an exception into nil.
 */
#include "services/device/MVCountryCode.h"

#include "engine/phone/JavaObject.h"

std::optional<std::string> MVCountryCode::GetCountryCode() {
  try {
    const Engine::Value code =
        Engine::JavaObject::New("com.mavo.sundrake.mvcountrycode.AcquireCountryCode").Call("getCountryCode");
    return code.IsNull() ? std::nullopt : std::optional(code.Text());
  } catch (const std::exception&) {
    return {};
  }
}
