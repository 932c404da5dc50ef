#pragma once

#include <memory>
#include <string>
#include <vector>

#include "base/runtime/Singleton.h"
#include "engine/scene/Node.h"
#include "engine/values/Value.h"
#include "fightgame/client/story/FrameTimer.h"
#include "fightgame/client/story/HeldResource.h"

namespace MavoGame {

struct SkillGuideCsvData;

// The tutorial's two kinds of pointer. A pointing guide marks a place during a timeline, and lets the timeline go on
// when it is tapped or its time is over. The forced guide pauses the fight at a hero's full energy, and its tap uses
// the skill; the guides of heroes who become ready meanwhile follow it.
class GuideMgr : public ServerSingleton<GuideMgr> {
 public:
  static constexpr int32_t kForceGuideResId = 992;

  void Init() override;
  void OnStartGame(const Engine::Value& para);  // a StartGamePara

  // One at a time: a second one takes the place of the first.
  void ShowGuideBtn(int32_t resId, Engine::Vector2 screenPos, int32_t timelineId, int32_t timelineEventId);
  // A tap on the pointing guide: closes it and lets the timeline go on.
  void OnClickGuide();

  // Shows this hero's next forced guide, when the map's table has one. The program calls it when his energy has filled.
  void CheckShowSkillGuide(int32_t heroType);
  // Points at the position of a button or another node of the fight's screens, with a text, and calls the function when
  // the player has tapped there. A second call moves the guide, and only the last function is called.
  void ShowForceGuide(Engine::Vector3 worldPos, std::string tips, Engine::Callback<void()> closeCb);
  // A tap on the forced guide: closes it, calls its function and lets the fight go on.
  void PerformForceGuide();
  void HideForceGuide();                // performs it, when it is shown
  void OnEnergyLost(int32_t heroType);  // hides that hero's
  bool IsForcing() const { return m_isForcing; }

  void EndWithStage();  // takes away the guides of the stage that is left; nothing follows them

  static void Describe(Engine::TypeInfo<GuideMgr>& type);

 private:
  struct PointingGuide {
    ~PointingGuide();

    int32_t timelineId = 0, timelineEventId = 0;
    bool isOfStage = false;
    HeldResource resource = {};
    Engine::Ref<Engine::Node> GuideView = {};
    FrameTimer timeOut = {};
  };

  void OnGuideLoaded(int32_t resId, Engine::Vector2 screenPos);
  void CloseGuide();
  void ShowNextSkillGuide();
  void OnForceGuideLoaded();
  void SetForceGuideInfo();

  std::shared_ptr<PointingGuide> m_guide;
  std::weak_ptr<PointingGuide> m_closingGuide;

  HeldResource ForceGuideRes;
  Engine::Ref<Engine::Node> ForceGuideView;
  Engine::Vector2 m_tipsPlace;  // of its words, from the button that they stand above
  Engine::Callback<void()> CloseCallBack;
  Engine::Vector3 ForceGuideWorldPos;
  std::string ForceGuideTips;
  bool m_isForcing = false, m_isForceOfStage = false;
  int32_t curGuideHeroType = 0;           // 0 when the scripts have shown it
  std::vector<int32_t> m_readyHeroTypes;  // whose guides wait for the shown one

  int32_t curMapId = 0;
  std::shared_ptr<SkillGuideCsvData> curMapSkillGuideData;
  Engine::Dictionary<int32_t, int32_t> m_shownGuides;  // how many, by hero type
};

}  // namespace MavoGame
