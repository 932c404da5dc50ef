/*
 * Publishes the repository's fight package together with a test's own files into the test folder,
 * then runs the game's asset start-up and loads the configuration from it. The streaming path and
 * both source folders must be in place before the shipping, and the shipping must precede the
 * start-up calls.
 */
#pragma once

#include <filesystem>

#include "assets/bundles/GooglePackConfig.h"
#include "assets/publish/Publisher.h"
#include "assets/update/AssetUpdateManager.h"
#include "core/bus/Manager.h"
#include "core/settings/Const.h"
#include "engine/device/Application.h"
#include "framework/runtime/FightManagers.h"
#include "support/GameWorld.h"
#include "support/Repository.h"

namespace MavoGame {

// Each of the files is a path below "fightgame/" and a text.
using FightFiles = std::vector<std::pair<std::string, std::string>>;

// Ships the sample's fight content and these files with it, and loads the tables.
inline void ShipFightContent(GameWorld& world, const FightFiles& files) {
  const TemporaryFolder& folder = world.folder;
  world.UseResourcesOfGame();
  std::filesystem::create_directories(folder / "sample");
  std::filesystem::create_directory_symlink(InRepository("content/packages/fightgame"), folder / "sample/fightgame");
  std::filesystem::create_directories(folder / "own");
  // The first "fightgame" matches the linked package beside it and the second is the folder within
  // it, so "a.txt" becomes own/fightgame/fightgame/a.txt.
  for (const auto& [path, text] : files) world.Write("own/fightgame/fightgame/" + path, text);
  Engine::Application::current.streamingAssetsPath = folder / "streaming";
  Assets::Publisher publisher{
      {folder / "sample", folder / "own"}, "http://127.0.0.1:1/content", "http://127.0.0.1:1/content"};
  publisher.fightFolder = InRepository("content/fight");
  publisher.Ship(AssetUpdateManager::ASSETS_RELEASE_PATH());

  GooglePackConfig::UsePackIfInstalled();
  Manager::MakeManagerObj();
  AssetUpdateManager::Init();
  AssetUpdateManager::CheckBaseFile();
  Const::IS_DOWNLOAD_FINISH = true;
  LoadConfigByAB();
}

}  // namespace MavoGame
