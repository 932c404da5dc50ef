#include "engine/device/Files.h"

#include <dirent.h>
#include <fcntl.h>
#include <sys/stat.h>
#include <unistd.h>

#include <algorithm>
#include <cerrno>
#include <filesystem>
#include <system_error>

#include "engine/device/SaveFiles.h"
#include "engine/values/Characters.h"
#include "engine/values/Error.h"

namespace Engine {
namespace {

namespace fs = std::filesystem;

[[noreturn]] void Fail(int error, const std::string& path) {
  if (error == ENOSPC || error == EDQUOT) throw InputOutputError("Disk full: " + path);
  const std::string message = std::generic_category().message(error) + ": " + path;
  if (error == EACCES || error == EPERM || error == EROFS) throw AccessDenied(message);
  throw InputOutputError(message);
}

void Check(const std::error_code& error, const std::string& path) {
  if (error) Fail(error.value(), path);
}

// The system reads a path up to its first NUL, so such a path would reach another file than it names.
bool IsWhole(const std::string& path) {
  return path.find('\0') == path.npos;
}
const std::string& Checked(const std::string& path) {
  if (!IsWhole(path)) throw InputOutputError("The path contains a NUL: " + path);
  return path;
}

// An open file that closes itself.
class Handle {
 public:
  Handle(const std::string& path, int flags)
      : m_path(path), m_file(open(Checked(path).c_str(), flags | O_CLOEXEC, 0666)) {
    if (m_file < 0) Fail(errno, path);
  }
  ~Handle() { close(m_file); }
  Handle(const Handle&) = delete;
  Handle& operator=(const Handle&) = delete;

  void Flush(int (*flush)(int)) {
    if (flush(m_file) != 0) Fail(errno, m_path);
  }

  template <class Buffer>
  void ReadAll(Buffer& buffer) {
    struct stat status;
    if (fstat(m_file, &status) != 0) Fail(errno, m_path);
    // One byte more than the file's size, so that one read finds the end; files in /proc and /sys report no size.
    size_t used = 0;
    buffer.resize(std::max<off_t>(status.st_size, 4095) + 1);
    while (const size_t count = ReadSome(buffer.data() + used, buffer.size() - used)) {
      used += count;
      if (used == buffer.size()) buffer.resize(used * 2);
    }
    buffer.resize(used);
  }

 private:
  size_t ReadSome(void* place, size_t room) {
    for (;;) {
      const ssize_t count = read(m_file, place, room);
      if (count >= 0) return count;
      if (errno != EINTR) Fail(errno, m_path);
    }
  }

  const std::string& m_path;
  int m_file;
};

void WriteAll(int file, FileContent content, const std::string& path) {
  const char* data = static_cast<const char*>(content.data);
  while (content.size > 0) {
    const ssize_t count = write(file, data, content.size);
    if (count < 0 && errno != EINTR) Fail(errno, path);
    if (count < 0) continue;
    data += count;
    content.size -= count;
  }
}

// A folder that is open while its names are read.
class OpenFolder {
 public:
  OpenFolder(int parent, const std::string& name, const std::string& path) {
    const int file = openat(parent, name.c_str(), O_RDONLY | O_DIRECTORY | O_NOFOLLOW | O_CLOEXEC);
    if (file >= 0) m_folder = fdopendir(file);
    if (!m_folder && errno != ENOENT) Fail(errno, path);
  }
  ~OpenFolder() {
    if (m_folder) closedir(m_folder);
  }
  OpenFolder(const OpenFolder&) = delete;
  OpenFolder& operator=(const OpenFolder&) = delete;

  int File() const { return dirfd(m_folder); }
  // Calls the action with each name, unless the folder has vanished.
  template <class Action>
  void ForEach(const Action& action) const {
    while (const dirent* entry = m_folder ? readdir(m_folder) : nullptr) {
      const std::string name = entry->d_name;
      if (name != "." && name != "..") action(name);
    }
  }

 private:
  DIR* m_folder = nullptr;
};

// Deletes a folder with two open at a time, however deep others are nested in it: scripts can nest them deeper than any
// path reaches. What lies deeper is moved up first. Others may delete the same meanwhile.
class FolderDeletion {
 public:
  explicit FolderDeletion(const std::string& path) : m_path(path) {}

  void Run() {
    while (!Remove(AT_FDCWD, m_path)) Flatten();
  }

 private:
  // False for a folder that isn't empty.
  bool Remove(int folder, const std::string& name) const {
    if (unlinkat(folder, name.c_str(), 0) == 0) return true;
    if (errno == EISDIR && unlinkat(folder, name.c_str(), AT_REMOVEDIR) == 0) return true;
    if (errno == ENOTEMPTY || errno == EEXIST) return false;
    if (errno != ENOENT && errno != ENOTDIR) Fail(errno, m_path);
    return true;
  }

  void Flatten() {
    const OpenFolder top(AT_FDCWD, m_path, m_path);
    top.ForEach([&](const std::string& name) {
      if (Remove(top.File(), name)) return;
      const OpenFolder inner(top.File(), name, m_path);
      inner.ForEach([&](const std::string& deeper) {
        if (!Remove(inner.File(), deeper)) MoveUp(inner, deeper, top);
      });
      Remove(top.File(), name);
    });
  }

  void MoveUp(const OpenFolder& inner, const std::string& name, const OpenFolder& top) {
    while (renameat(inner.File(), name.c_str(), top.File(), std::to_string(m_moved++).c_str()) != 0) {
      if (errno == ENOENT) return;
      const bool isTaken = errno == ENOTEMPTY || errno == EEXIST || errno == ENOTDIR;
      if (!isTaken) Fail(errno, m_path);
    }
  }

  const std::string& m_path;
  uint64_t m_moved = 0;  // also the next name
};

std::vector<std::string> List(const std::string& folder, bool wantsFolders, std::string_view ending) {
  std::error_code error;
  std::vector<std::string> names;
  for (fs::directory_iterator entry(Checked(folder), error), end; !error && entry != end; entry.increment(error)) {
    std::error_code ignored;  // an entry that has vanished meanwhile is skipped
    const std::string name = entry->path().filename();
    const bool isWanted = wantsFolders ? entry->is_directory(ignored) : entry->is_regular_file(ignored);
    if (isWanted && name.ends_with(ending)) names.push_back(name);
  }
  Check(error, folder);
  std::sort(names.begin(), names.end());
  return names;
}

}  // namespace

bool Files::Exists(const std::string& path) {
  std::error_code ignored;
  const fs::file_status status = fs::status(path, ignored);
  return IsWhole(path) && fs::exists(status) && !fs::is_directory(status);
}

bool Files::FolderExists(const std::string& path) {
  std::error_code ignored;
  return IsWhole(path) && fs::is_directory(path, ignored);
}

int64_t Files::Size(const std::string& path) {
  std::error_code error;
  const auto size = fs::file_size(Checked(path), error);
  Check(error, path);
  return static_cast<int64_t>(size);
}

std::optional<int64_t> Files::FindSize(const std::string& path) {
  struct stat status;
  if (!IsWhole(path) || stat(path.c_str(), &status) != 0 || S_ISDIR(status.st_mode)) return std::nullopt;
  return status.st_size;
}

std::vector<uint8_t> Files::ReadBytes(const std::string& path) {
  std::vector<uint8_t> bytes;
  Handle(path, O_RDONLY).ReadAll(bytes);
  return bytes;
}

std::string Files::ReadText(const std::string& path) {
  std::string text;
  Handle(path, O_RDONLY).ReadAll(text);
  text.erase(0, text.size() - WithoutByteOrderMark(text).size());
  return text;
}

void Files::Write(const std::string& path, FileContent content) {
  FileWriter(path).Write(content);
}

void Files::Append(const std::string& path, FileContent content) {
  FileWriter(path, FileWriter::Start::AtEnd).Write(content);
}

void ReplaceFile(const std::string& path, FileContent content, FileReaders readers, bool isFlushed) {
  // A rename would put a file in the place of a device or pipe, such as /dev/stdout.
  if (struct stat status;
      stat(Checked(path).c_str(), &status) == 0 && !S_ISREG(status.st_mode) && !S_ISDIR(status.st_mode)) {
    return Files::Write(path, content);
  }
  std::string beside;
  const int file = CreateSaveFile(Checked(path), beside);
  if (file < 0) Fail(errno, path);
  try {
    WriteAll(file, content, path);
    // Network shares and drives of other systems may refuse this, and decide themselves who reads.
    if (readers == FileReaders::Everybody) fchmod(file, 0644);
    // Without this the new name could reach the disk before the content.
    if (isFlushed && fsync(file) != 0) Fail(errno, path);
    if (rename(beside.c_str(), path.c_str()) != 0) Fail(errno, path);
  } catch (...) {
    close(file);
    unlink(beside.c_str());
    throw;
  }
  close(file);
}

void Files::WriteSafely(const std::string& path, FileContent content, FileReaders readers) {
  ReplaceFile(path, content, readers, true);
}

void Files::Copy(const std::string& from, const std::string& to) {
  std::error_code error;
  fs::copy_file(Checked(from), Checked(to), fs::copy_options::overwrite_existing, error);
  Check(error, from);
}

void Files::Move(const std::string& from, const std::string& to) {
  std::error_code error;
  fs::rename(Checked(from), Checked(to), error);
  Check(error, from);
}

void Files::Delete(const std::string& path) {
  FolderDeletion(Checked(path)).Run();
}

void Files::CreateFolder(const std::string& path) {
  std::error_code error;
  fs::create_directories(Checked(path), error);
  Check(error, path);
}

std::vector<std::string> Files::ListFiles(const std::string& folder, std::string_view ending) {
  return List(folder, false, ending);
}

std::vector<std::string> Files::ListFolders(const std::string& folder) {
  return List(folder, true, "");
}

std::vector<std::string> Files::ListFilesBelow(const std::string& folder) {
  std::vector<std::string> paths = ListFiles(folder);
  for (const std::string& inner : ListFolders(folder)) {
    for (const std::string& path : ListFilesBelow(folder + "/" + inner)) paths.push_back(inner + "/" + path);
  }
  std::sort(paths.begin(), paths.end());
  return paths;
}

void Files::Flush(std::span<const std::string> paths) {
  // Flushing the whole file system also waits for what other programs have written, so it pays only for many files.
  constexpr size_t kMostOneByOne = 32;
  if (paths.size() > kMostOneByOne) return Handle(paths.front(), O_RDONLY).Flush(syncfs);
  for (const std::string& path : paths) Handle(path, O_RDONLY).Flush(fsync);
}

std::string Files::PathInside(const std::string& folder, std::string_view name) {
  const fs::path relative = fs::path(name).lexically_normal();
  const bool leaves = relative.is_absolute() || (!relative.empty() && *relative.begin() == "..");
  if (leaves || name.find('\0') != name.npos) throw AccessDenied("The path points outside its folder: " + folder);
  return fs::path(folder) / relative;
}

FileWriter::FileWriter(const std::string& path, Start start)
    : m_path(path),
      m_file(open(Checked(path).c_str(), O_WRONLY | O_CREAT | O_CLOEXEC | (start == Start::Empty ? O_TRUNC : O_APPEND),
                  0666)) {
  if (m_file < 0) Fail(errno, path);
}

void FileWriter::Write(FileContent content) {
  if (!IsOpen()) throw InputOutputError("The file is closed: " + m_path);
  WriteAll(m_file, content, m_path);
}

void FileWriter::Close() {
  if (IsOpen()) close(m_file);
  m_file = -1;
}

}  // namespace Engine
