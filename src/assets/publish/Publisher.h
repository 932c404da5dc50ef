#pragma once

#include <string>
#include <vector>

namespace Assets {

// Turns folders of plain files into the content that the client reads. The same source gives the same bytes: versions
// and time stamps follow from the content.
//
// Each folder of a source is a package. In it a folder "NAME.assetbundle" becomes one bundle with all below it, and any
// other file one asset; scripts are scrambled and zipped. What a name has behind "---" are the asset's features:
//
//   ui/UI/Shop.assetbundle---.force/Shop.template    key "ui%shop.assetbundle---.force" of package "ui"
//
// A bundle stores its files as if they lay in the folder beside it ("UI/Shop.template"), which is where the same files
// would lie among the built-in resources. Both methods throw for a source that cannot be published.
struct Publisher {
  std::vector<std::string> sources;  // an asset of a later one takes the place of one of its name
  std::string url, url_bak;          // of the server's folder
  std::string baseVersion = "1";
  std::string fightFolder{};    // the fight game's tables and resource list, if it has any (FightBundles.h)
  bool reloadsClients = false;  // the served meta asks clients that run to reload

  // All files as they are read in place, and the three records.
  void Ship(const std::string& target) const;
  // For each package its archive, without the ".option" files, and all files one by one; beside them "meta.json".
  void Serve(const std::string& target) const;
};

}  // namespace Assets
