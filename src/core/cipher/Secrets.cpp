#include "core/cipher/Secrets.h"

#include "core/json/JSONObject.h"
#include "engine/device/Files.h"
#include "engine/values/Error.h"
#include "engine/values/Text.h"

namespace {

JSONObject settings = nullptr;

}  // namespace

void Secrets::Load(const std::string& contentFolder) {
  const std::string path = contentFolder + "/secrets.json";
  const JSONObject read(Engine::Files::ReadText(path));
  if (!JSONObject::IsObject(read)) throw Engine::FormatError(path + " is not a JSON object");
  settings = read;
}

std::string Secrets::Get(std::string_view name) {
  JSONObject setting = settings;
  for (const std::string_view step : Engine::Split(name, ".")) setting = setting.GetField(step);
  if (setting.IsString()) return setting.str();
  throw Engine::KeyMissing(settings
                               ? "secrets.json has no text \"" + std::string(name) + "\""
                               : "Secrets::Load was not called before the first use of \"" + std::string(name) + "\"");
}
