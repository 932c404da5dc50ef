/*
 * Makes the functions of MVFileUtil known to scripts by name and adds the class to the registry.
 */
#include "core/module.h"

#include "core/files/MVFileUtil.h"
#include "engine/values/Callback.h"
#include "engine/values/TypeInfo.h"

// Lambdas stand where the scripts' types differ from the C++ parameters: an Engine::Callback is
// wrapped for std::function, and a byte vector is passed on as a span. The other entries are plain
// addresses.
void MVFileUtil::Describe(Engine::TypeInfo<MVFileUtil>& type) {
  // Runs the function. When that throws, the result is -1 and the error is reported; otherwise it is 0.
  type.Method<[](const Engine::Callback<void()>& action) { return FileAction([&] { action(); }); }>("FileAction")
      .Method<&CreateDirectory>("CreateDirectory")
      .Method<&ExistDirectory>("ExistDirectory")
      .Method<&ExistFile>("ExistFile")
      .Method<&DeleteFile>("DeleteFile")
      .Method<&AppendString>("AppendString")
      .Method<&SaveString>("SaveString")
      .Method<&LoadString>("LoadString")
      // Replaces the file. 0, or -1 after a failure.
      .Method<[](const std::string& path, const Bytes& bytes) { return SaveBytes(path, bytes); }>("SaveBytes")
      .Method<&LoadBytes>("LoadBytes")
      .Method<&SaveEncryptString>("SaveEncryptString")
      .Method<&LoadEncryptString>("LoadEncryptString")
      .Method<&LoadStreamingAssetsString>("LoadStreamingAssetsString")
      .Method<&LoadStreamingAssetsBytes>("LoadStreamingAssetsBytes")
      .Method<[](const Bytes& bytes) { return Encrypt(bytes); }>("Encrypt")
      .Method<&Decrypt>("Decrypt");
}

// The registry gets the one class that scripts use for files; GuardedFiles is reached through it.
void DescribeFiles(Engine::ClassRegistry& registry) {
  registry.Add<MVFileUtil>();
}
