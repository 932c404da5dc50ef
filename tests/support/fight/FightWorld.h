#pragma once

#include <functional>

#include "framework/runtime/FightTable.h"
#include "framework/runtime/entities/EntityMgr.h"
#include "framework/runtime/resources/ResourceFactory.h"
#include "support/GameWorld.h"

namespace MavoGame {

// A world in which the sample's fight content is shipped, its tables are loaded and the framework's managers run.
class FightWorld : public GameWorld {
 public:
  static constexpr int32_t kKnight = 100001, kCoin = 150001, kArena = 211001, kSparks = 300001;
  static constexpr int32_t kMusic = 400001, kSlash = 400002;

  // Each of the files is a path below "fightgame/" and a text; they are published with the sample's.
  using Files = std::vector<std::pair<std::string, std::string>>;
  explicit FightWorld(const Files& files = {});

  // Makes the managers, has them updated every frame, and asks for the resource list. It may run again.
  static void StartManagers();

  // Gives the resource list one more entry, whose name is the end of the URL.
  static void ListResource(int32_t id, const std::string& url, std::string_view kind = ResType::ModelResource);
  // In place of the registered table.
  static void SetTable(eAllCSV id, std::string_view rows);

  // The count of frames that it took. Throws when it does not come.
  int StepUntil(const std::function<bool()>& condition, double seconds = 0.02);
  std::shared_ptr<Resource> Loaded(int32_t id);
  // An entity whose creation callback has run.
  template <class Kind = NewEntity>
  std::shared_ptr<Kind> Ready(eEntityType type, int32_t resId) {
    return std::dynamic_pointer_cast<Kind>(ReadyEntity(type, Description(resId)));
  }
  std::shared_ptr<NewEntity> ReadyEntity(eEntityType type, std::shared_ptr<EntityBaseInfo> description);
  static std::shared_ptr<EntityBaseInfo> Description(int32_t resId);

  static bool IsOpen(std::string_view bundleNameEnd);
  std::vector<std::string> Errors() const { return log.Texts(Engine::LogType::Error); }
};

}  // namespace MavoGame
