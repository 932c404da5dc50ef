/*
 * Passes the debug menu's switches on to the tools: overlays live as components on the game's
 * node, the memory debugger is created and destroyed as an instance of its own, and the test calls
 * go straight to AutoTest.
 */
#include "devtools/MenuTools.h"

#include "devtools/overlays/MemoryPanels.h"
#include "devtools/overlays/ShowIDFA.h"
#include "devtools/overlays/StatusLines.h"
#include "devtools/panels/AutoTest.h"

namespace DevTools {
namespace {

// An overlay is added when it is first switched on. Switching it off only disables it, so the next
// switch finds the same component again; switching off one that was never added does nothing.
template <class Overlay>
void SwitchOverlay(Engine::Node& game, bool isOn) {
  Overlay* overlay = game.Get<Overlay>();
  if (!overlay && isOn) overlay = game.Add<Overlay>();
  if (overlay) overlay->SetEnabled(isOn);
}

}  // namespace

void MenuTools::SetShowFPS(Engine::Node& game, bool isOn) {
  SwitchOverlay<ShowFPS>(game, isOn);
}
void MenuTools::SetShowLuaMemory(Engine::Node& game, bool isOn) {
  SwitchOverlay<ShowLuaMemory>(game, isOn);
}
void MenuTools::SetShowNetwork(Engine::Node& game, bool isOn) {
  SwitchOverlay<ShowNetwork>(game, isOn);
}
void MenuTools::SetShowMemoryDebugger(bool isOn) {
  isOn ? MemoryDebugger::CreateInstance() : MemoryDebugger::DestoryInstance();
}
void MenuTools::AddShowIDFA(Engine::Node& panel) {
  if (!panel.Get<ShowIDFA>()) panel.Add<ShowIDFA>();
}

void MenuTools::StartTest(const std::string& testId, const std::string& version) {
  AutoTest::StartTest(testId, version);
}
void MenuTools::StopTest() {
  AutoTest::StopTest();
}
std::string MenuTools::GetTestId() {
  return AutoTest::GetTestId();
}
Engine::Routine MenuTools::RequestRecordUpload() {
  return AutoTest::RequestRecordUpload();
}
Engine::Routine MenuTools::RequestExecuteUpload() {
  return AutoTest::RequestExecuteUpload();
}

}  // namespace DevTools
