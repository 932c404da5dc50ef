/*
 * Starts a server and the real program in this process, steps the program frame by frame, and
 * turns a logged exception into a thrown one. The constructor publishes the content and then
 * starts the game. Step, Pause, Sleep and Until go through RunFrame, which advances the world and
 * then throws what Note has kept from the log. Note may be called on any thread, so it shares a
 * mutex with RunFrame and Fail. The static functions look at the running game through its Lua
 * state and its scene.
 */
#include "app/tour/SampleGame.h"

#include <chrono>
#include <stdexcept>
#include <thread>
#include <utility>

#include "app/GameProgram.h"
#include "app/Options.h"
#include "app/tour/Environment.h"
#include "assets/update/AssetUpdateManager.h"
#include "core/cipher/Secrets.h"
#include "core/lua/LuaManager.h"
#include "engine/device/Clock.h"
#include "engine/device/ClockControl.h"
#include "engine/device/Files.h"
#include "engine/device/Screen.h"
#include "engine/device/WebControl.h"
#include "engine/scene/FrameLoop.h"
#include "engine/script/ScriptState.h"
#include "engine/text/Text.h"
#include "net/driver/NetReqQueue.h"
#include "support/Repository.h"

namespace {

constexpr size_t kLinesInFailure = 40;

bool IsWaitingForOthers() {
  return NetReqQueue::HaveWaitRequest() || !NetReqQueue::Sending().empty() || AssetUpdateManager::IsBusy();
}

}  // namespace

// Runs while m_server is being constructed, which works because m_serverFolder is declared before
// it. The server gets its own copy of the answers.
std::string SampleGame::PrepareServerFolder(const TemporaryFolder& folder) {
  Secrets::Load(InRepository("content"));
  Engine::Files::Write(folder / "answers.json", Engine::Files::ReadText(InRepository("server/answers.json")));
  return folder.Path();
}

SampleGame::SampleGame(Engine::Vector2 screenSize) : m_server(PrepareServerFolder(m_serverFolder)) {
  Engine::LogControl::SetOutput([this](const Engine::LogLine& line) { Note(line); });  // until the world ends
  Options options;
  options.content = InRepository("content");
  options.data = m_world.folder / "data";
  options.server = "127.0.0.1:" + std::to_string(m_server.Port());
  const std::string url = "http://" + options.server + "/content";
  m_publisher = {
      {InRepository("content/packages"), InRepository("content/updates"), InRepository("tests/app/tour/content")},
      url,
      url};
  m_publisher.fightFolder = InRepository("content/fight");
  // The content has to be served before GameProgram::Start, since the started game loads from this
  // server.
  Publish();

  // These addresses are fixed, and might reach a game that somebody is playing on this machine.
  Engine::WebControl::SetFake("http://127.0.0.1:27500/", Engine::WebAnswer{200, R"({"ip": "10.0.0.7"})"});

  Engine::Screen& screen = Engine::Screen::current;
  screen.width = static_cast<int32_t>(screenSize.x);
  screen.height = static_cast<int32_t>(screenSize.y);
  screen.safeArea = {0, 0, screenSize.x, screenSize.y};
  if (NumberFromEnvironment("WINDOW", 0)) m_desktop = std::make_unique<Desktop::Session>(true, false);
  GameProgram::Start(options);
}

// The first exception is kept until RunFrame throws it; later ones before that show up in the last
// lines alone. With forgivesScripts set, a text beginning with LuaException is collected for
// Fail's message instead.
void SampleGame::Note(const Engine::LogLine& line) {
  const std::lock_guard lock(m_logMutex);
  const bool isForgiven = forgivesScripts && line.text.starts_with("LuaException");
  if (line.type == Engine::LogType::Exception && !isForgiven && m_exception.empty())
    m_exception = line.text + "\n" + line.stack;
  if (isForgiven) m_forgiven += "\n  " + line.text;
  m_lastLines.push_back(line.text.substr(0, 300));
  if (m_lastLines.size() > kLinesInFailure) m_lastLines.pop_front();
}

void SampleGame::RunFrame(double seconds) {
  if (m_desktop) m_desktop->BeforeFrame();
  m_world.Step(1, seconds);
  if (m_desktop) m_desktop->AfterFrame();
  std::unique_lock lock(m_logMutex);
  // Taking it out clears it, so a caller that catches the error can go on stepping.
  const std::string exception = std::exchange(m_exception, {});
  // Fail locks the same mutex, which isn't recursive, so it must be free by then.
  lock.unlock();
  if (!exception.empty()) Fail("An exception was logged: " + exception);
}

void SampleGame::Step(int frames) {
  for (int frame = 0; frame < frames; ++frame) {
    if (IsWaitingForOthers()) std::this_thread::sleep_for(std::chrono::milliseconds(1));
    RunFrame(kFrameSeconds);
  }
}

void SampleGame::Pause(double seconds) {
  Engine::FrameLoop::SetPaused(true);
  Step();
  Engine::ClockControl::Sleep(seconds);
  Engine::FrameLoop::SetPaused(false);
  Step();
}

void SampleGame::Sleep(double seconds) {
  Engine::ClockControl::Sleep(seconds);
  Step();
}

void SampleGame::Stall(double seconds) {
  // This goes past RunFrame, so an exception logged here is thrown by the next frame that goes
  // through it.
  m_world.Step(1, Engine::ClockControl::ScaledLength(seconds), seconds);
}

// The condition is tested before the first frame, so nothing runs if it already holds. With 30
// seconds and nothing busy, about 300 frames of 0.05 pass first; after 15 seconds the steps shrink
// to 0.001, each with a real millisecond of sleep.
void SampleGame::Until(std::string_view what, const std::function<bool()>& condition, double seconds) {
  for (double passed = 0; !condition();) {
    if (passed > seconds) Fail("Waited in vain until " + std::string(what) + ".");
    // The second half of the time is spent slowly, for background work that doesn't tell that it is busy.
    const bool isSlow = IsWaitingForOthers() || passed > seconds / 2;
    const double step = isSlow ? 0.001 : kFrameSeconds;
    if (isSlow) std::this_thread::sleep_for(std::chrono::duration<double>(step));
    RunFrame(step);
    passed += step;
  }
}

void SampleGame::Require(std::string_view what, bool holds) const {
  if (!holds) Fail("It is not true that " + std::string(what) + ".");
}

void SampleGame::Fail(const std::string& message) const {
  const std::lock_guard lock(m_logMutex);
  std::string text = message;
  if (!m_forgiven.empty()) text += "\nThe scripts have failed before:" + m_forgiven;
  text += "\nThe log ends with:";
  for (const std::string& line : m_lastLines) text += "\n  " + line;
  throw std::runtime_error(text);
}

Engine::Value SampleGame::Ask(const std::string& lua) {
  return LuaManager::GameLua()->Load(lua, "question")();
}

void SampleGame::AskStagehand(const std::string& wish, int number) {
  if (!LuaManager::GameLua()) return;
  Ask("local isThere, stagehand = pcall(require, 'tour.Stagehand') if isThere then stagehand." + wish + "(" +
      std::to_string(number) + ") end");
}

Engine::Node* SampleGame::Shown(std::string_view path) {
  Engine::Node* node = Engine::Scene::Find(path);
  return node && node->IsActiveInHierarchy() ? node : nullptr;
}

std::string SampleGame::Label(std::string_view path) {
  const Engine::Node* node = Shown(path);
  auto* label = node ? node->Get<Engine::Text>() : nullptr;
  return label ? label->GetText() : "";
}

Engine::Node& SampleGame::UntilShown(std::string_view path) {
  Until(std::string(path) + " is shown", [&] { return Shown(path) != nullptr; });
  // No frame runs between the condition and this second look, so the node is still there. The
  // reference lasts as long as the node does.
  return *Shown(path);
}
