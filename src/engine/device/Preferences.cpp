/*
 * Holds typed settings in memory, loads them from JSON when they are first needed, and writes them
 * back on request. The functions of Preferences share one Store, whose Find, Set and Delete go
 * through Loaded, so a change of data folder is noticed at the next access. A change only raises a
 * flag. Save then prints the settings and hands the text to SettingsFiles, which also supplies the
 * flushed copy when the file turns out to be damaged.
 */
#include "engine/device/Preferences.h"

#include <rapidjson/document.h>
#include <rapidjson/writer.h>

#include <utility>
#include <variant>

#include "engine/device/Application.h"
#include "engine/device/KeptFiles.h"
#include "engine/device/Log.h"
#include "engine/device/SettingsFiles.h"
#include "engine/scene/FreshState.h"
#include "engine/values/Dictionary.h"
#include "engine/values/Error.h"
#include "engine/values/ParseJson.h"

namespace Engine {
namespace {

using Setting = std::variant<int32_t, float, std::string>;
using Settings = Dictionary<std::string, Setting>;

// A float may be NaN or infinite, which plain JSON can't express. Without the writing flag such a
// value would be missing after its key, and without the reading flag the whole file would count as
// damaged.
constexpr unsigned kReading = rapidjson::kParseNanAndInfFlag;
constexpr unsigned kWriting = rapidjson::kWriteNanAndInfFlag;

Settings Parse(const std::string& text) {
  rapidjson::MemoryStream stream(text.data(), text.size());
  rapidjson::Document document;
  const auto read = [&](rapidjson::Document& target) { return !ParseJson<kReading>(stream, target).IsError(); };
  // Populate takes over the result only when `read` returns true. After a syntax error the
  // document stays null, so the check below catches that as well as a root that is no object.
  document.Populate(read);
  if (!document.IsObject()) throw FormatError("The stored preferences are damaged.");
  Settings settings;
  for (const auto& [name, value] : document.GetObject()) {
    const std::string key(name.GetString(), name.GetStringLength());
    // The kind survives the file: the float 2 is printed as 2.0 and read as a double, the int 2 is
    // printed as 2. Other values, such as true or 3000000000, match no branch and are dropped.
    if (value.IsInt()) settings.Set(key, value.GetInt());
    if (value.IsDouble()) settings.Set(key, static_cast<float>(value.GetDouble()));
    if (value.IsString()) settings.Set(key, std::string(value.GetString(), value.GetStringLength()));
  }
  return settings;
}

std::string Print(const Settings& settings) {
  rapidjson::StringBuffer text;
  rapidjson::Writer<rapidjson::StringBuffer, rapidjson::UTF8<>, rapidjson::UTF8<>, rapidjson::CrtAllocator, kWriting>
      writer(text);
  const auto writeText = [&](const std::string& value) { writer.String(value.data(), value.size()); };
  writer.StartObject();
  for (const auto& [key, value] : settings) {
    writeText(key);
    if (const auto* whole = std::get_if<int32_t>(&value)) writer.Int(*whole);
    if (const auto* broken = std::get_if<float>(&value)) writer.Double(*broken);
    if (const auto* words = std::get_if<std::string>(&value)) writeText(*words);
  }
  writer.EndObject();
  return text.GetString();
}

// The settings of the data folder that is in use; without one they last as long as the program.
class Store {
 public:
  const Setting* Find(std::string_view key) { return Loaded().Find(key); }
  void Set(std::string_view key, Setting value) {
    const Setting* old = Find(key);
    // An equal value causes no write. The kind counts too: the float 1 differs from the int 1 and
    // replaces it.
    if (old && *old == value) return;
    m_settings.Set(std::string(key), std::move(value));
    m_hasChanged = true;
  }
  void Delete(std::string_view key) {
    if (Loaded().Remove(key)) m_hasChanged = true;
  }
  void Save() {
    // The flag falls before the attempt, so a failure isn't repeated and logged at each call.
    // SettingsFiles itself keeps a text that the disk refused.
    if (!std::exchange(m_hasChanged, false) || m_folder.empty()) return;
    try {
      SettingsFiles::Save(PathIn(m_folder), Print(m_settings));
    } catch (const Error& error) {
      Log::Error("The preferences were not stored: " + error.Message());
    }
  }

 private:
  Settings& Loaded() {
    const std::string& folder = Application::current.persistentDataPath;
    if (folder == m_folder) return m_settings;
    // Must come before the new settings are read: it still writes the old ones to the old
    // m_folder.
    Save();
    // A file that cannot be read now must not be taken for a missing one and written over.
    m_settings = folder.empty() ? Settings() : Read(PathIn(folder));
    // Set only after Read has returned. If that throws, the folders still differ, and the next
    // access reads again.
    m_folder = folder;
    return m_settings;
  }

  Settings Read(const std::string& path) {
    const std::optional<std::string> text = SettingsFiles::Read(path);
    if (!text) return {};
    try {
      return Parse(*text);
    } catch (const FormatError& error) {
      Log::Error(error.Message());
      KeptFiles::SetAside(path);
    }
    try {
      const std::optional<std::string> copy = SettingsFiles::ReadCopy(path);
      // The damaged file has been set aside, so what the copy holds counts as a change and the
      // next Save writes it to the usual path.
      m_hasChanged = copy.has_value();
      return copy ? Parse(*copy) : Settings();
    } catch (const FormatError&) {
      return {};
    }
  }

  static std::string PathIn(const std::string& folder) { return folder + "/preferences.json"; }

  std::string m_folder;
  Settings m_settings;
  bool m_hasChanged = false;
};

Store& TheStore() {
  return FreshState<Store>();
}

template <class T>
T Get(std::string_view key, const T& missing) {
  const Setting* setting = TheStore().Find(key);
  const T* value = setting ? std::get_if<T>(setting) : nullptr;
  return value ? *value : missing;
}

}  // namespace

// True for a value of any kind. After SetInt has stored 3, GetFloat still returns `missing`, since
// nothing is converted.
bool Preferences::Has(std::string_view key) {
  return TheStore().Find(key) != nullptr;
}
int32_t Preferences::GetInt(std::string_view key, int32_t missing) {
  return Get(key, missing);
}
float Preferences::GetFloat(std::string_view key, float missing) {
  return Get(key, missing);
}
std::string Preferences::GetText(std::string_view key, const std::string& missing) {
  return Get(key, missing);
}
void Preferences::SetInt(std::string_view key, int32_t value) {
  TheStore().Set(key, value);
}
void Preferences::SetFloat(std::string_view key, float value) {
  TheStore().Set(key, value);
}
void Preferences::SetText(std::string_view key, const std::string& value) {
  TheStore().Set(key, value);
}
void Preferences::Delete(std::string_view key) {
  TheStore().Delete(key);
}
void Preferences::Save() {
  TheStore().Save();
}
void Preferences::ReadAgain() {
  Save();
  // An empty store has an empty m_folder, so the next access finds another folder and loads the
  // file. Without the Save before it, unsaved changes would be lost here.
  TheStore() = {};
}

}  // namespace Engine
