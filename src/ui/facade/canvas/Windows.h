#pragma once

#include <string>
#include <string_view>

#include "engine/canvas/Canvas.h"
#include "engine/values/Callback.h"
#include "ui/root/paths/Rows.h"
#include "ui/widgets/windows/IUIWindowListener.h"

// Windows, the UI root as a whole, and what scripts tell the application through the facade.
namespace UiFacade {

void LeaveWindowSorting(Engine::Canvas& canvas);  // its window no longer gives it an order

}  // namespace UiFacade

namespace MVUINew {

inline constexpr On<Widgets::RegisterUIWindowListener> RegisterUIWindowListener;
inline constexpr On<Widgets::UnRegisterUIWindowListener> UnRegisterUIWindowListener;
inline constexpr At<UiFacade::LeaveWindowSorting> RemoveCanvasAutoAdapter;

// How the system's own components ask the scripts to close a window.
void SetRemoveWindowFunc(Engine::Callback<void(std::string, int32_t)> function);
void LuaRemoveWindow(const std::string& name, int32_t index = -1);

// The picture with the logo that covers the screen, behind all windows, while the game reloads.
void AddReloadBackground();
void RemoveReloadBackground();

void LoadingOver();                       // broadcasts "system:loadingover"
void TestCrash(std::string_view reason);  // throws, to try the crash reports

}  // namespace MVUINew
