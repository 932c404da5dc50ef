#pragma once

#include <string>
#include <string_view>

// How content is named on the server, in the store and in the shipped folder.
//
//   path   ui/shop                                what the game asks for
//   name   ui%shop.assetbundle                    the file in its package
//   key    ui%shop.assetbundle---.force.option    the name with its features, in the server's lists
namespace Assets {

constexpr const char* SPLIT = "---";
constexpr const char* FEATURE_FORCE = ".force";    // the base check fetches it
constexpr const char* FEATURE_ZIP = ".zip";        // it is served as an archive of one file
constexpr const char* FEATURE_OPTION = ".option";  // it is not in its package's archive
constexpr const char* PERSIST_EXP = ".cdel";       // of a file that was not checked and moved yet
constexpr std::string_view kBundleExtension = ".assetbundle";

// The record files, in the root of the store and of the shipped folder.
constexpr const char* ASSET_PKG_NAME = "asset_info_pkg.json";
constexpr const char* ASSET_FILE_NAME = "asset_info_file_utility.json";
constexpr const char* UPDATE_FILE_NAME = "update_info_file_utility.json";
constexpr const char* SVR_FILE_LIST_UTILITY_NAME = "svr_file_list_utility.json";

inline bool HasFeature(std::string_view param, std::string_view feature) {
  return param.find(feature) != param.npos;
}

std::string_view NameOfKey(std::string_view key);
std::string_view ParamOfKey(std::string_view key);  // empty when there is none
// The key under which the shipped record lists a file that is shipped zipped.
std::string ZippedKey(std::string_view name, std::string_view param);

std::string NameOfPath(std::string_view path);   // "%" for "/"; the case stays
std::string BundleKey(std::string_view path);    // that with ".assetbundle"
std::string ShippedName(std::string_view name);  // "@" for "%"
std::string ArchiveName(std::string_view package, std::string_view baseVersion);
std::string FileListName(std::string_view package);  // the entry of a package's archive that lists its files

// Whether a name from outside can be one file or folder inside the store.
bool IsSafeName(std::string_view name);

// The text behind and before the last separator; the whole text when there is none.
std::string_view AfterLast(std::string_view text, char separator);
std::string_view BeforeLast(std::string_view text, char separator);

}  // namespace Assets
