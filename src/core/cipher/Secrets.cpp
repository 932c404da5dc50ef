/*
 * Keeps the parsed secrets.json for the whole program and looks texts up in it by dotted name.
 * Load comes first; MoveAddress then sets a replacement that Get applies to the texts it returns,
 * leaving the stored settings as they are.
 */
#include "core/cipher/Secrets.h"

#include <utility>

#include "core/json/JSONObject.h"
#include "engine/device/Files.h"
#include "engine/values/Error.h"
#include "engine/values/Text.h"

namespace {

JSONObject settings = nullptr;
std::string movedFrom, movedTo;

}  // namespace

void Secrets::Load(const std::string& contentFolder) {
  const std::string path = contentFolder + "/secrets.json";
  // Parsed into a local first, so a failure leaves the earlier settings in force.
  const JSONObject read(Engine::Files::ReadText(path));
  if (!JSONObject::IsObject(read)) throw Engine::FormatError(path + " is not a JSON object");
  settings = read;
  // Loading drops an earlier move, so MoveAddress must follow Load.
  movedFrom.clear();
}

void Secrets::MoveAddress(std::string from, std::string to) {
  movedFrom = std::move(from);
  movedTo = std::move(to);
}

std::string Secrets::Get(std::string_view name) {
  JSONObject setting = settings;
  for (const std::string_view step : Engine::Split(name, ".")) setting = setting.GetField(step);
  if (setting.IsString()) return movedFrom.empty() ? setting.str() : Engine::Replace(setting.str(), movedFrom, movedTo);
  throw Engine::KeyMissing(settings
                               ? "secrets.json has no text \"" + std::string(name) + "\""
                               : "Secrets::Load was not called before the first use of \"" + std::string(name) + "\"");
}
