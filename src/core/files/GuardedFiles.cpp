/*
 * Runs file work under one guard, FileAction, which turns exceptions into a status while the
 * application is playing. The other functions hand it a lambda that fills their local result; this
 * works because the guard runs the lambda before it returns. Paths into the app's archive are read
 * by web request instead, and the calling thread waits for the answer.
 */
#include "core/files/GuardedFiles.h"

#include "base/runtime/Debuger.h"
#include "core/bus/MsgManager.h"
#include "core/files/CrashSink.h"
#include "core/settings/Const.h"
#include "engine/device/Application.h"
#include "engine/device/Files.h"
#include "engine/device/WebRequest.h"
#include "engine/device/Work.h"
#include "engine/values/Characters.h"
#include "engine/values/Error.h"
#include "engine/values/Text.h"

using Engine::Files;

namespace {

// Shows a failure to the player.
void Tell(const char* action) {
  // Captures the pointer, not the text, and may run later on the main thread. The action must
  // therefore outlive the call, as a string literal does.
  const auto tell = [action] { MsgManager::Broadcast(MsgHelper::Action("system", action)); };
  if (Engine::IsMainThread()) {
    tell();
  } else {
    Engine::Post(tell);
  }
}

int32_t Fail(const std::exception& error) {
  // The switch only decides about the report; the status is -1 either way.
  if (Const::THROW_CATCHED_EXCEPTION) CrashSink::Current().AddException(error);
  return -1;
}

bool IsPackaged(std::string_view path) {
  return path.starts_with("jar:file://");
}

// Only web requests can read inside the archive.
Engine::WebRequest Fetch(const std::string& address) {
  constexpr double kSeconds = 10;
  Engine::WebRequest request(address);
  request.SetTimeout(kSeconds);
  request.Send();
  // Blocks the calling thread until the request ends, at worst for the whole timeout.
  request.Wait();
  return request;
}

// An attempt that gives no data is retried.
GuardedFiles::Bytes ReadPackaged(const std::string& address) {
  // With 10 seconds for each attempt, a caller may wait about 30 seconds.
  constexpr int kAttempts = 3;
  for (int attempt = 0; attempt < kAttempts; ++attempt) {
    Debuger::Log("[FILE Path]" + address);
    const Engine::WebRequest request = Fetch(address);
    if (request.HasFailed()) {
      Debuger::LogError("[WWW Error]read streaming file error!  " + request.ErrorText());
      continue;
    }
    // Logs the number of bytes, not the content. An answer without bytes uses up an attempt, just
    // as a failed one does.
    Debuger::LogError("[FILE Content]" + std::to_string(request.Data().size()));
    if (!request.Data().empty()) return request.Data();
  }
  return {};
}

}  // namespace

int32_t GuardedFiles::FileAction(const std::function<void()>& action) {
  // Outside play the action runs unguarded, so its exception reaches the caller.
  if (!Engine::Application::current.isPlaying) {
    action();
    return 0;
  }
  try {
    action();
    return 0;
  } catch (const std::exception& error) {
    TellPlayer(error);
    return Fail(error);
  }
}

// Only a refused access and a full disk bring a message. Another input or output error gives true
// without one, so true means that the error is about files, not that the player was told.
bool GuardedFiles::TellPlayer(const std::exception& error) {
  const bool isDenied = dynamic_cast<const Engine::AccessDenied*>(&error);
  if (isDenied) Tell("file_unauthorized_error");
  if (IsDiskFull(error)) Tell("action_disk_full");
  return isDenied || dynamic_cast<const Engine::InputOutputError*>(&error);
}

bool GuardedFiles::IsDiskFull(const std::exception& error) {
  const auto* failure = dynamic_cast<const Engine::InputOutputError*>(&error);
  // Recognised by the wording alone, including its capital letter; an error that says it
  // differently doesn't count.
  return failure && failure->Message().find("Disk full") != std::string::npos;
}

int32_t GuardedFiles::CreateDirectory(const std::string& path) {
  return FileAction([&] { Files::CreateFolder(path); });
}

int32_t GuardedFiles::DeleteFile(const std::string& path) {
  return FileAction([&] {
    // Checked first so that a missing file gives 0.
    if (Files::Exists(path)) Files::Delete(path);
  });
}

int32_t GuardedFiles::SaveFile(const std::string& path, std::string_view text, Engine::FileReaders readers) {
  // The line end is always added: "abc" is stored as four bytes, and an empty text as a single
  // line end.
  return FileAction([&] { Files::WriteSafely(path, std::string(text) + "\n", readers); });
}

int32_t GuardedFiles::AppendFile(const std::string& path, std::string_view text) {
  return AppendFileSameLine(path, std::string(text) + "\n");
}

int32_t GuardedFiles::AppendFileSameLine(const std::string& path, std::string_view text) {
  return FileAction([&] { Files::Append(path, text); });
}

int32_t GuardedFiles::SaveBytes(const std::string& path, std::span<const uint8_t> bytes) {
  return FileAction([&] { Files::WriteSafely(path, {bytes.data(), bytes.size()}); });
}

int32_t GuardedFiles::LoadText(const std::string& path, std::string& text) {
  // Emptied first, so that after a failure the caller doesn't go on with old text.
  text.clear();
  return FileAction([&] { text = Files::ReadText(path); });
}

std::string GuardedFiles::LoadFile(const std::string& path) {
  std::string text;
  // The status is dropped, so a failure and an empty file both give "".
  LoadText(path, text);
  return text;
}

std::optional<GuardedFiles::Bytes> GuardedFiles::LoadFileBytes(const std::string& path) {
  // Stays empty for a missing file and after a failure; an empty file gives a value with no bytes.
  std::optional<Bytes> bytes;
  FileAction([&] {
    if (Files::Exists(path)) bytes = Files::ReadBytes(path);
  });
  return bytes;
}

std::optional<std::string> GuardedFiles::LoadKept(const std::string& path, int64_t mostBytes) {
  std::optional<std::string> text;
  FileAction([&] { text = Engine::KeptFiles::Read(path, mostBytes); });
  return text;
}

std::optional<std::string> GuardedFiles::LoadKeptLog(const std::string& path, int64_t mostBytes) {
  std::optional<std::string> text;
  FileAction([&] { text = Engine::KeptFiles::ReadLog(path, mostBytes); });
  return text;
}

std::optional<GuardedFiles::Bytes> GuardedFiles::LoadObject(const std::string& path) {
  if (!IsPackaged(path)) return LoadFileBytes(path);
  Bytes bytes;
  FileAction([&] { bytes = ReadPackaged(path); });
  // ReadPackaged returns no bytes when its attempts fail, so inside the archive an empty file
  // counts as missing, unlike in LoadFileBytes.
  return bytes.empty() ? std::nullopt : std::optional(std::move(bytes));
}

int32_t GuardedFiles::LoadPackagedText(const std::string& path, std::string& text) {
  text.clear();
  // A failed request doesn't throw, so it gives 0 and "". For an ordinary path, the check for
  // existence gives a missing file the same answer, where LoadText alone would fail.
  if (IsPackaged(path))
    return FileAction([&] { text = Engine::WithoutByteOrderMark(Engine::TextOf(ReadPackaged(path))); });
  return Files::Exists(path) ? LoadText(path, text) : 0;
}

std::string GuardedFiles::LoadDecryptString(const std::string& path) {
  std::string text;
  if (IsPackaged(path)) {
    FileAction([&] {
      const Engine::WebRequest request = Fetch(path);
      // A failed request leaves the text empty, and the caller isn't told why.
      if (!request.HasFailed()) text = request.Text();
    });
  } else if (Files::Exists(path)) {
    LoadText(path, text);
  }
  return text;
}
