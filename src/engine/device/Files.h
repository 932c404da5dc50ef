#pragma once

#include <cstdint>
#include <optional>
#include <span>
#include <string>
#include <string_view>
#include <vector>

namespace Engine {

// Bytes or text, as a file takes them.
struct FileContent {
  FileContent(const std::vector<uint8_t>& bytes) : data(bytes.data()), size(bytes.size()) {}
  FileContent(std::string_view text) : data(text.data()), size(text.size()) {}
  FileContent(const std::string& text) : FileContent(std::string_view(text)) {}
  FileContent(const char* text) : FileContent(std::string_view(text)) {}
  FileContent(const void* data, size_t size) : data(data), size(size) {}

  const void* data;
  size_t size;
};

enum class FileReaders : uint8_t { Everybody, OwnerOnly };

// Files and folders of the device, whole ones at a time. Any thread may call. What fails throws AccessDenied or
// InputOutputError, which says "Disk full" when that is the reason; a missing file is an InputOutputError.
class Files {
 public:
  static bool Exists(const std::string& path);
  static bool FolderExists(const std::string& path);
  static int64_t Size(const std::string& path);

  static std::optional<int64_t> FindSize(const std::string& path);  // nothing when there is no such file
  static std::vector<uint8_t> ReadBytes(const std::string& path);
  static std::string ReadText(const std::string& path);  // without its byte-order mark

  // Creates the file or replaces what it holds. A failure may leave a part of the new content.
  static void Write(const std::string& path, FileContent content);
  // Writes atomically: to a temporary file that is renamed over the old one, so either content is there whole.
  static void WriteSafely(const std::string& path, FileContent content, FileReaders readers = FileReaders::Everybody);
  static void Append(const std::string& path, FileContent content);

  static void Copy(const std::string& from, const std::string& to);  // these two replace what is there
  static void Move(const std::string& from, const std::string& to);
  static void Delete(const std::string& path);  // a file, or a folder with all it holds; a missing one is no error
  static void CreateFolder(const std::string& path);  // with all missing parents

  // The names in a folder with this suffix, sorted.
  static std::vector<std::string> ListFiles(const std::string& folder, std::string_view ending = "");
  static std::vector<std::string> ListFolders(const std::string& folder);
  // The files in a folder and all below it, by their relative paths, sorted.
  static std::vector<std::string> ListFilesBelow(const std::string& folder);

  // Syncs these files or folders to disk. Many on one file system cost little more than one.
  static void Flush(std::span<const std::string> paths);

  // Joins a folder and an untrusted name. Throws AccessDenied when the name leads out of the folder.
  static std::string PathInside(const std::string& folder, std::string_view name);
};

// A file that is written piece by piece; each piece is in the file when Write returns. Throws like Files.
class FileWriter {
 public:
  enum class Start : uint8_t { Empty, AtEnd };
  explicit FileWriter(const std::string& path, Start start = Start::Empty);
  ~FileWriter() { Close(); }
  FileWriter(const FileWriter&) = delete;
  FileWriter& operator=(const FileWriter&) = delete;

  void Write(FileContent content);
  void Close();
  bool IsOpen() const { return m_file >= 0; }
  const std::string& Path() const { return m_path; }

 private:
  std::string m_path;
  int m_file;
};

}  // namespace Engine
