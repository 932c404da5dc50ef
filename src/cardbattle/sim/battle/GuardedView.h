#pragma once

#include <memory>

#include "cardbattle/sim/BattleView.h"

// The same view for a battle's own use: an error behind any of its operations is logged and goes no further, because it
// would unwind a half-done frame and change who wins. The view must outlive the result.
std::unique_ptr<BattleView> GuardView(BattleView& view);
