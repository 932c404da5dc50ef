/*
 * Finds an id for the device and keeps it in memory and in a file. The ids from Java are each
 * cached under their own field, and GetUDID picks the first that isn't empty. File names are taken
 * relative to the data folder.
 */
#include "services/device/MavoUDID.h"

#include "core/files/GuardedFiles.h"
#include "engine/device/Application.h"
#include "engine/device/Log.h"
#include "engine/phone/JavaObject.h"
#include "engine/scene/FreshState.h"
#include "engine/values/Text.h"

namespace {

struct UdidState {
  std::string m_idfa, m_android_id, m_android_uuid, m_udid;
};

UdidState& KnownIds() {
  return Engine::FreshState<UdidState>();
}

std::string AskUdidClass(const char* method) {
  using Engine::JavaObject;
  try {
    return JavaObject::Class("com.mavo.mvdeviceid.MVUDID").Call(method, {JavaObject::Activity()}).Text();
  } catch (const std::exception&) {
    return {};
  }
}

// The cache is a reference into KnownIds, so an answer is kept there; an empty one makes the next
// call ask Java again.
std::string CachedId(std::string& cache, const char* method) {
  if (cache.empty()) cache = AskUdidClass(method);
  return cache;
}

}  // namespace

// The file comes before the Java calls, so an id once written stays the same at later starts. If
// even the random id is empty, nothing is written and the next call begins again.
std::string MavoUDID::GetUDID() {
  std::string& udid = KnownIds().m_udid;
  if (udid.empty()) udid = ReadLocalFile(UDID_FILE_PATH);
  if (!udid.empty()) return udid;
  udid = GetIDFA();
  if (udid.empty()) udid = GetAndroidIDToUUID();
  if (udid.empty()) {
    Engine::Log::Error("get android id failed, generate a random uuid");
    udid = GenerateRandomUUID();
  }
  WriteLocalFile(UDID_FILE_PATH, udid);
  return udid;
}

std::string MavoUDID::GetIDFA() {
  return CachedId(KnownIds().m_idfa, "GetIDFA");
}

std::string MavoUDID::GetAndroidID() {
  return CachedId(KnownIds().m_android_id, "GetAndroidID");
}

std::string MavoUDID::GetAndroidIDToUUID() {
  return CachedId(KnownIds().m_android_uuid, "GetAndroidIDToUUID");
}

std::string MavoUDID::GenerateRandomUUID() {
  return AskUdidClass("GenerateRandomUUID");
}

std::string MavoUDID::GetLocalPath(const std::string& fileName) {
  if (fileName.empty()) return {};
  // Adds the slash only when it is missing: "a.txt" and "/a.txt" give the same path.
  return Engine::Application::current.persistentDataPath + (fileName.starts_with('/') ? "" : "/") + fileName;
}

std::string MavoUDID::ReadLocalFile(const std::string& filePath) {
  return GuardedFiles::LoadKept(GetLocalPath(filePath)).value_or("");
}

void MavoUDID::WriteLocalFile(const std::string& filePath, const std::string& data) {
  if (filePath.empty() || data.empty()) return;
  const std::string path = GetLocalPath(filePath);
  // The path has at least the slash from GetLocalPath, so the cut leaves the folder, which must
  // exist before the file is saved.
  GuardedFiles::CreateDirectory(path.substr(0, path.rfind('/')));
  GuardedFiles::SaveBytes(path, Engine::BytesOf(data));
}
