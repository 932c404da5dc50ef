/*
 * Plays the scenes from the home window and checks that each leaves the screen as it was. Play
 * finds a scene's function in Stops and hands it to Visit, which taps the card and calls it inside
 * LeaveNoTrace. There ThingsOnScreen is taken before and after, and what has been added fails the
 * tour. The function that is played has to lead home, since the second look waits for the home
 * window.
 */
#include "app/tour/Tour.h"

#include <algorithm>
#include <iterator>
#include <stdexcept>

#include "core/bus/MsgManager.h"
#include "engine/canvas/Graphic.h"
#include "engine/device/Clock.h"
#include "engine/media/AudioClip.h"
#include "engine/media/AudioSource.h"
#include "engine/motion/Tweens.h"
#include "engine/render/Camera.h"
#include "engine/render/Renderer.h"
#include "engine/values/Format.h"
#include "engine/values/Text.h"
#include "fightgame/client/entry/Client.h"
#include "fightgame/client/entry/ClientInit.h"

namespace {

// All that draws, is drawn or can be heard, by the names of its node and that one's parent, and how the shared camera
// is set.
std::vector<std::string> ThingsOnScreen() {
  // Equal names stay in the list as often as they occur, so one more copy of a thing counts as
  // left behind.
  std::vector<std::string> things;
  const auto add = [&](const auto& components) {
    for (const Engine::Component* component : components) {
      const Engine::Node& node = component->GetNode();
      if (component->IsEnabled()) things.push_back((node.Parent() ? node.Parent()->Name() : "") + "/" + node.Name());
    }
  };
  add(Engine::Scene::FindAll<Engine::Camera>());
  add(Engine::Scene::FindAll<Engine::Renderer>());
  add(Engine::Scene::FindAll<Engine::Graphic>());
  for (const Engine::AudioSource* sound : Engine::Scene::FindAll<Engine::AudioSource>()) {
    if (sound->IsPlaying()) things.push_back("the sound " + (sound->clip ? sound->clip->Name() : "without a clip"));
  }
  things.insert(things.end(), Engine::Tweens::Live().size(), "a tween");
  const Engine::Camera& main = *Engine::Camera::Main();
  // The camera's state is one entry of the list, so a scene that moves it or changes its
  // background leaves a line that wasn't there before.
  things.push_back(Engine::Format("the main camera at {0}, orthographic {1}, background {2}", main.GetNode().Position(),
                                  main.isOrthographic, main.background));
  // The set_difference in LeaveNoTrace needs both lists in order.
  std::ranges::sort(things);
  return things;
}

}  // namespace

const std::vector<Tour::Stop>& Tour::Stops() {
  // Play goes through them in this order, and the names are also the nodes of the cards that Visit
  // taps.
  static const std::vector<Stop> stops = {
      {"City", &Tour::PlayCity},   {"WorldMap", &Tour::PlayWorldMap}, {"Battle", &Tour::PlayBattle},
      {"Arena", &Tour::PlayFight}, {"Story", &Tour::PlayStory},       {"Shop", &Tour::PlayShop},
      {"Lists", &Tour::PlayLists}, {"Reload", &Tour::PlayReload},
  };
  return stops;
}

std::vector<std::string_view> Tour::Scenes() {
  std::vector<std::string_view> scenes;
  for (const Stop& stop : Stops()) scenes.push_back(stop.scene);
  return scenes;
}

void Tour::Play() {
  for (const Stop& stop : Stops()) Play(stop.scene);
  // The reload at the end starts this behind the home window. How many frames it takes is up to the machine.
  m_game.Until("the fight mode has loaded again", [] {
    const MavoGame::Client* client = MavoGame::Client::Inst();
    return client && client->m_gameinit && !MavoGame::ClientInit::isFirstLoading;
  });
}

void Tour::Play(std::string_view scene) {
  const auto stop = std::ranges::find(Stops(), scene, &Stop::scene);
  if (stop == Stops().end()) throw std::invalid_argument("The tour has no scene " + std::string(scene) + ".");
  Visit(scene, [&] { (this->*stop->play)(); });
}

void Tour::Peek(std::string_view scene, int frames, Exit exit) {
  Visit(scene, [&] {
    m_game.Step(frames);
    if (exit == Exit::BackButton) return GoBack();
    MsgManager::Broadcast("system:reload");
    // Without this wait, AwaitHome could be content with a home window from before the reload.
    m_game.UntilShown("Loading_uiwindow");
  });
}

void Tour::AwaitHome() {
  // The home window can already be there behind the loading window, so both are looked at.
  m_game.Until("the home window is shown",
               [] { return SampleGame::Shown("Home_uiwindow") && !SampleGame::Shown("Loading_uiwindow"); });
}

void Tour::Visit(std::string_view scene, const std::function<void()>& play) {
  LeaveNoTrace(scene, [&] {
    finger.Tap("Home_uiwindow/cards/" + std::string(scene));
    if (scene == "Shop") m_game.Wait(0.5);  // it sells nothing to a double tap on its card
    play();
  });
}

void Tour::LeaveNoTrace(std::string_view what, const std::function<void()>& play) {
  AwaitHome();
  const std::vector<std::string> before = ThingsOnScreen();
  play();

  AwaitHome();
  m_game.Wait(2);  // for what fades out, or was still loading
  std::vector<std::string> left;
  // This keeps what is in the second list more often than in the first: with two tweens before and
  // three after, one "a tween" is left. What has vanished is not reported.
  std::ranges::set_difference(ThingsOnScreen(), before, std::back_inserter(left));
  m_game.Require(std::string(what) + " leaves nothing on the screen: " + Engine::Join(left, ", "), left.empty());
  m_game.Require(std::string(what) + " leaves the time running", Engine::Clock::TimeScale() == 1);
}

void Tour::GoBack() {
  finger.Tap("SceneBar/back");
}

void Tour::AwaitLabel(std::string_view path, std::string_view text, double seconds) {
  // The whole text must match, and a hidden label counts as empty.
  m_game.Until(
      std::string(path) + " says \"" + std::string(text) + "\"", [&] { return SampleGame::Label(path) == text; },
      seconds);
}
