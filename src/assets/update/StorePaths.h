#pragma once

#include <string>
#include <string_view>

// Where content lies on the device. Main thread only: the save worker gets its paths with each job.
namespace Assets {

// Chooses the store's root by the back end, and creates it.
void SetAssetPath();

// These end with "/".
const std::string& StoreRoot();
std::string ShippedFolder();

std::string StoreFolder(std::string_view package);
std::string StoreFile(std::string_view package, std::string_view name);
std::string ShippedFile(std::string_view package, std::string_view name);

// Before a file is written into the store: creates its folder, and removes what stands in the place of either. Any
// thread. Throws when that fails.
void MakeRoomFor(const std::string& storeFile);
// The text of a record. Empty for a missing one, and for one of a size that no update gives it: a script may have left
// it to keep each start busy. Any thread.
std::string LoadRecord(const std::string& path);
// Writes a record of the store, whatever stands in its place: a server may have given its name to a package, whose
// folder would keep the record from being saved for good. Any thread. False after a failure.
bool SaveRecord(const std::string& path, std::string_view text);

// False, with an error line, when one of the names could lead out of the store.
bool CheckStoreNames(std::string_view package, std::string_view name);

// Deletes every file of the store and leaves the folders of its packages; only in a release build.
void CleanLocalAsset();

}  // namespace Assets
