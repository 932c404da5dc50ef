#pragma once

#include <cstdint>
#include <memory>
#include <vector>

#include "engine/motion/Tween.h"
#include "fightgame/view/panels/UIBase.h"

class UIDragListener;
enum class eDragEvent : int32_t;

namespace Engine {
class Image;
class RawImage;
}  // namespace Engine

namespace MavoGame {

struct HeroShowCsvData;

// The hero selection: a list of icons that folds, and the selected hero's portrait, which a drag turns.
class UIPanelHeroSelect final : public UIBase {
 public:
  // A hero who can be chosen.
  struct HeroIconData {
    HeroIconData(std::shared_ptr<HeroShowCsvData> row, Engine::Node& node);  // loads the icon

    int32_t heroId = 0;
    std::shared_ptr<HeroShowCsvData> config;
    Engine::Ref<Engine::Node> gameObject, iconSelect;
    Engine::Ref<Engine::Button> btnClick;
    Engine::Ref<Engine::Image> heroIcon;

    static void Describe(Engine::TypeInfo<HeroIconData>& type);
  };

  void Init() override;
  void ShowPanel(bool toShow) override;  // each show selects hero 1

  void InitLeftHeroList();  // the rows of the hero-show table from 1 to the first gap
  // Unfolds the list of heroes, at once or in half a second.
  void OpenHeroList(bool immediately) { Fold(true, immediately); }
  // Folds the list of heroes, at once or in half a second.
  void CloseHeroList(bool immediately) { Fold(false, immediately); }
  // The list counts as unfolded now.
  void OnOpenListComplete() { EndFold(true); }
  // The list counts as folded now.
  void OnCloseListComplete() { EndFold(false); }
  // Folds or unfolds the list, as a tap on its button does.
  void OnClickOpenHeroList();

  // Chooses a hero, by his row in the table of shown heroes, from 1.
  void OnSelectHero(int32_t index);
  // Closes the screen.
  void OnClickClose();
  // Shows the hero from nearer or farther.
  void OnClickTalent();
  // Turns the hero as the player drags him.
  void OnDragEvent(eDragEvent eventType, Engine::Vector2 offset);

  void OnFrame() override;  // the developers' keys H and J
  void OnDestroyed() override;
  static void Describe(Engine::TypeInfo<UIPanelHeroSelect>& type);

  float ListHeight = 600, ListWidth = 140;
  Engine::Ref<Engine::Button> BtnClose, BtnOpenHeroList, BtnTalent;
  Engine::Ref<Engine::Node> ShowHeroIcon, HeroIconTemplate, ScrollView, Content;
  Engine::Ref<UIDragListener> DragEventListener;
  Engine::Ref<Engine::RawImage> rawImage;
  bool isUnFold = false, isPlayFold = false;  // the list is open, and it is opening or closing
  std::vector<std::shared_ptr<HeroIconData>> heroIconList;
  int32_t curSelectId = -1;

 private:
  void Fold(bool opens, bool immediately);
  void EndFold(bool isOpen);
  void RemoveIcons();

  Engine::TweenHandle m_fold;
};

}  // namespace MavoGame
