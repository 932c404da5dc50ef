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

// Tells a component of a window when that is shown or hidden. Only those of C++ can hear of it.
inline constexpr On<Widgets::RegisterUIWindowListener> RegisterUIWindowListener;
// Ends what RegisterUIWindowListener began.
inline constexpr On<Widgets::UnRegisterUIWindowListener> UnRegisterUIWindowListener;
// Takes the node's canvas out of its window's order, so that a sorting order set by a script stays.
inline constexpr At<UiFacade::LeaveWindowSorting> RemoveCanvasAutoAdapter;

// The function through which LuaRemoveWindow closes a window, called with the window's name and the index.
void SetRemoveWindowFunc(Engine::Callback<void(std::string, int32_t)> function);
// Closes a window through the function that SetRemoveWindowFunc was given.
void LuaRemoveWindow(const std::string& name, int32_t index = -1);

// Covers the screen, behind all windows, with the picture and the logo that are seen while the game reloads.
void AddReloadBackground();
// Takes the picture of AddReloadBackground away.
void RemoveReloadBackground();

// Says after a reload that nobody needs the old scripts any more, so that their memory is freed.
void LoadingOver();
// Raises an error with this text, to try the crash reports.
void TestCrash(std::string_view reason);

}  // namespace MVUINew
