// What the tour does in each scene. Each function begins just after the tap on its card, and leads home.

#include <string>
#include <utility>

#include "app/tour/Tour.h"
#include "engine/kit/KitLabel.h"
#include "engine/text/Text.h"
#include "engine/values/Value.h"

using Engine::Node;
using Engine::Vector2;
using Engine::Vector3;

namespace {

// The double not turns nil into false and values other than false into true, so a condition may
// also be a found position or an object.
bool Holds(const std::string& luaCondition) {
  return SampleGame::Ask("return not not (" + luaCondition + ")").Text() == "True";
}

}  // namespace

void Tour::PlayCity() {
  const Node& camera = m_game.UntilShown("SampleCity/camera");
  const Node& stroller = *m_game.UntilShown("SampleCity/walkers").Child(0);
  // Both are copies, while the nodes behind the references go on moving.
  const Vector3 start = stroller.Position(), rest = camera.Position();
  m_game.Until("the townspeople walk", [&] { return stroller.Position() != start; });

  finger.Tap(Finger::PointOf(m_game.UntilShown("SampleCity/sawmill").Position(), "SampleCity/camera"));
  m_game.Wait(1);
  onSight("city");
  AwaitLabel("SceneBar/hint/label", "The worker is at the sawmill.");

  finger.Drag(Finger::OnScreen(0.6f, 0.3f), Finger::OnScreen(0.4f, 0.3f));
  // A drag to the left has to move the camera the other way, along x by more than 1.
  m_game.Require("the camera follows a drag", camera.Position().x > rest.x + 1);
  GoBack();
}

void Tour::PlayWorldMap() {
  const Node& army = m_game.UntilShown("SampleWorldMap/army");
  const Vector3 start = army.Position();
  m_game.Until("the army marches", [&] { return (army.Position() - start).Length() > 1; });
  m_game.Until("both alliances have a border", [] { return Holds("require('SampleWorldMap').LoopCount() >= 2"); });

  constexpr float kCell = 0.3f;
  const std::string isClear = "WorldMapFogState.Instance:GetFogIsClearByXy(42, 48)";
  // If the cell were clear from the start, the wait after the tap would prove nothing.
  m_game.Require("there is fog to lift", !Holds(isClear));
  // The half aims at the middle of the cell: 42.5 * 0.3 = 12.75 and 48.5 * 0.3 = 14.55, measured
  // in the space of the army's parent.
  const Vector3 cell = army.Parent()->ToWorld({42.5f * kCell, 0, 48.5f * kCell});
  finger.Tap(Finger::PointOf(cell, "SampleWorldMap/camera"));
  m_game.Until("the fog has lifted", [&] { return Holds(isClear); });
  m_game.Wait(1.5);
  onSight("world_map");
  GoBack();
}

void Tour::PlayBattle() {
  const std::string page = "hero_battle_main_full_page/";
  AwaitLabel(page + "head/wave", "Wave 1 of 2");

  // The glow may be destroyed once the hero has acted, so it is held by a Ref that can be tested
  // for that, not by a plain reference.
  const Engine::Ref<Node> glow = &m_game.UntilShown("fx_ready(Clone)");
  m_game.Until("a bar and a damage number are shown", [] {
    const auto numbers = SampleGame::Shown("UI_Root/hud_root")->GetAllBelow<Engine::Text>();
    return SampleGame::Shown("health_root") && !numbers.empty();
  });
  m_game.Wait(0.25);
  onSight("battle");
  finger.Tap(Finger::PointOf(*glow));
  m_game.Until(
      "the tapped hero has spent his energy", [&] { return !glow || !glow->IsActiveInHierarchy(); }, 6);

  finger.Tap(page + "head/speed_btn");
  AwaitLabel(page + "head/speed_btn/label", "Speed 2x");
  // The first wave has to be fought to its end, hence the longer limit of 60 seconds.
  AwaitLabel(page + "head/wave", "Wave 2 of 2", 60);
  finger.Tap(page + "head/skip_btn");
  AwaitLabel("BattleResult_uiwindow/panel/title", "Victory", 10);
  onSight("battle_result");
  finger.Tap("BattleResult_uiwindow/panel/ok_btn");
  AwaitLabel("Home_uiwindow/news", "You have won the card battle.");
}

// One frame with one finger: on the stick while there is somewhere to go, else on the shoot button.
void Tour::SteerHero() {
  // The chunk returns a direction of length 1, or no vector while there is no hero or no goal;
  // Find then gives null and the shoot button is used.
  const Engine::Value answer = SampleGame::Ask(R"(
      local hero = MavoGame.CPlayerMgr.GetMaster()
      local goal = hero and require("FightPilot").Goal(hero)
      return goal and (goal:GetPos() - hero:GetPos()):ToVector2().normalized)");
  const Node* shoot = SampleGame::Shown("BtnShoot");
  const Vector2* way = answer.Find<Vector2>();
  const Vector2 stick = Finger::OnScreen(0.15f, 0.25f);
  if (!shoot) {
    finger.Tap(Finger::OnScreen(0.5f, 0.5f));  // a dialogue goes on
  } else if (way) {
    finger.Press(stick);
    // Both axes are scaled by a tenth of the screen's height, so the stick is pushed equally far
    // whichever way the hero goes.
    for (int frame = 0; frame < 6; ++frame) finger.MoveTo(stick + *way * Finger::OnScreen(0, 0.1f).y);
  } else {
    finger.Press(Finger::PointOf(*shoot));
    m_game.Step(6);
  }
  finger.Release();
}

void Tour::PlayFight() {
  m_game.UntilShown("panel_init/panel");
  onSight("fight_loading");
  m_game.UntilShown("BtnShoot");
  const std::string victory = "MavoGame.LayoutMgr.Instance:GetLogicModule(MavoGame.LogicModuleIndex.eLM_PanelResult)";
  bool hasSeenWolves = false, hasSeenOgre = false;
  // A move is one call of SteerHero. The fight must show its result panel within 500 of them, else
  // the tour fails instead of steering for ever.
  for (int moves = 0; !Holds(victory + ":IsShow()"); ++moves) {
    m_game.Require("the fight is won in time", moves < 500);
    SteerHero();
    const bool isInRange = Holds("require('FightPilot').MonsterInRange(MavoGame.CPlayerMgr.GetMaster())");
    // The exchange sets the flag, so the sight is reported for the first move in range alone.
    if (isInRange && !std::exchange(hasSeenWolves, true)) onSight("fight");
    // The pattern wants four digits before the slash, beginning with 1 or 2: 2999/ matches, 3000/
    // and 999/ don't.
    const bool isOgreHurt = Holds("require('FightHud').tips.m_ui.HPText.text:find('^[12]%d%d%d/')");
    if (isOgreHurt && !std::exchange(hasSeenOgre, true)) onSight("fight_boss");
  }
  m_game.Require("the ogre's bar was shown", hasSeenOgre);
  m_game.Wait(1);
  onSight("fight_result");
  finger.Tap("BoxRoot/UnOpen");
  m_game.Wait(2);
  onSight("fight_reward");
  finger.Tap(Finger::OnScreen(0.9f, 0.1f));
  AwaitLabel("Home_uiwindow/news", "You have beaten the ogre.");
}

// The first tap shows the whole line, the second one ends it.
void Tour::TapThrough(std::string_view talk) {
  // The talk is tapped at least once, and must be gone after at most four taps.
  for (int taps = 0; taps == 0 || SampleGame::Shown(talk); ++taps) {
    m_game.Require(std::string(talk) + " ends", taps < 4);
    finger.Tap(talk);
    m_game.Wait(0.3);
  }
}

void Tour::PlayStory() {
  m_game.UntilShown("Welcome(Clone)");
  m_game.Wait(4);
  onSight("story");
  TapThrough("Welcome(Clone)");
  m_game.UntilShown("Choice(Clone)");
  onSight("story_choice");
  finger.Tap("Choice(Clone)/knock");
  TapThrough("Knock(Clone)");
  TapThrough("Gate(Clone)");
  PlayTutorial();
  AwaitLabel("Home_uiwindow/news", "The story is over.");
}

void Tour::PlayTutorial() {
  const std::string confirm = "Confirm(Clone)/buttons/confirm";
  const Engine::Ref<Node> farm = &m_game.UntilShown("Farm(Clone)");
  m_game.Wait(1);
  // The place is copied, since the drag moves the node it came from. The drag ends 1.3 and 0.3
  // further on the ground, but the check asks for some movement alone.
  const Vector3 offered = farm->Position();
  finger.Drag(Finger::PointOf(offered, "BaseCamera"), Finger::PointOf(offered + Vector3(1.3f, 0, 0.3f), "BaseCamera"));
  m_game.Require("the farm follows a drag", farm->Position() != offered);
  m_game.Wait(0.5);
  onSight("tutorial");
  finger.Tap(confirm);

  m_game.UntilShown("UpgradeHint(Clone)");
  m_game.Wait(1);
  finger.Tap(Finger::PointOf(m_game.UntilShown("buildings/House").Position(), "BaseCamera"));
  m_game.Wait(0.5);
  onSight("tutorial_upgrade");
  finger.Tap(confirm);
  m_game.UntilShown("Manor(Clone)");
}

void Tour::PlayShop() {
  // The scripts know the total only after a purchase, and the server's may be from an earlier tour.
  const auto buy = [&](const std::string& button) {
    finger.Tap("Shop_uiwindow/" + button);
    AwaitLabel("Shop_uiwindow/status", "Thank you! The server has sent your gems.");
    return std::stoi(SampleGame::Label("Shop_uiwindow/purse/gems"));
  };
  // While a purchase is open, a tap in the shop brings that one to its end and sells nothing new,
  // so the sums below would be wrong.
  m_game.Until("no earlier purchase is open",
               [] { return SampleGame::Ask("return require('SampleShop').Awaited()").IsNull(); });
  const int gems = buy("small_btn");
  // The small pack is bought first, and the large one must add exactly 7000: a purse of 2200
  // becomes 9200. If the first sum is too low, the large one isn't bought.
  m_game.Require("both packs are credited", gems >= 2200 && buy("large_btn") == gems + 7000);
  onSight("shop");
  GoBack();
}

void Tour::PlayWidgets() {
  const std::string title = "widgets_page/head/title";
  m_game.UntilShown("[0]mail_row");
  onSight("widgets_list");
  finger.Drag(Finger::OnScreen(0.5f, 0.25f), Finger::OnScreen(0.5f, 0.8f));
  m_game.Wait(3);
  // The first row was on the screen before the drag, so its absence shows the scrolling.
  m_game.Require("the list has scrolled", !SampleGame::Shown("[0]mail_row"));
  finger.Tap(Finger::OnScreen(0.5f, 0.5f));
  if (SampleGame::Label(title) == "Widgets") finger.Tap(Finger::OnScreen(0.5f, 0.55f));  // it was between two rows
  m_game.Require("a row hears its tap", SampleGame::Label(title).starts_with("Mail "));

  finger.Tap("widgets_page/foot/tabs/grid_btn");
  m_game.UntilShown("widgets_page/body/grid");
  onSight("widgets_grid");
  finger.Tap("widgets_page/foot/tabs/form_btn");
  finger.Drag(Finger::PointOf(m_game.UntilShown("form/slider/thumb")), Finger::OnScreen(0.9f, 0.7f));
  AwaitLabel(title, "Volume 100 %");
  m_game.Wait(2);
  onSight("widgets_form");
}

void Tour::PlayOlderWidgets() {
  const auto pointOf = [&](const std::string& path) {
    // The positions are in the world of this window, so they need its own camera to become points
    // on the screen.
    return Finger::PointOf(m_game.UntilShown("Kit_uiwindow/" + path).Position(), "Kit_uiwindow/UICamera");
  };
  m_game.Wait(0.5);
  onSight("older_widgets");
  for (const std::string list : {"camera_list_view", "panel_list_view"}) {
    finger.Drag(pointOf(list) - Finger::OnScreen(0, 0.3f), pointOf(list) + Finger::OnScreen(0, 0.3f));
    m_game.Wait(1);
    bool hasNewRow = false;
    for (const auto* label : m_game.UntilShown(list).GetAllBelow<Engine::KitLabel>()) {
      // The labels read "Mail " and a number, which begins at the sixth character. Numbers above
      // 16 are taken as rows that weren't there before, such as "Mail 17".
      hasNewRow = hasNewRow || std::stoi(label->Text().substr(std::string_view("Mail ").size())) > 16;
    }
    m_game.Require(list + " has scrolled", hasNewRow);
  }
  finger.Drag(pointOf("tabs"), pointOf("tabs") - Finger::OnScreen(0.15f, 0));
  m_game.UntilShown("reward_tab_status");
  onSight("older_widgets_reward");
}

void Tour::PlayLists() {
  PlayWidgets();
  finger.Tap("SceneBar/next");
  PlayOlderWidgets();

  finger.Tap("SceneBar/next");
  finger.Tap("sell_btn");
  AwaitLabel("empty_tab_status", "Nobody buys that today");
  onSight("bag");
  finger.Tap("notes_group_btn");
  m_game.UntilShown("notes_tab_status");
  onSight("bag_notes");

  finger.Tap("SceneBar/next");
  finger.Tap("Sample_uiwindow/panel/count_btn");
  AwaitLabel("Sample_uiwindow/panel/count_btn/number", "10");
  onSight("sample_window");
  finger.Tap("SceneBar/next");
  // The button leads round in a ring: after the fourth page the widgets come again, from where the
  // back button goes home.
  m_game.UntilShown("Widgets_uiwindow");
  GoBack();
}

void Tour::PlayReload() {
  // The loading window has to be seen first, or the home window from before the tap could end the
  // scene at once.
  m_game.UntilShown("Loading_uiwindow");
  m_game.Step(2);
  onSight("loading");
  AwaitHome();
  onSight("home");
}
