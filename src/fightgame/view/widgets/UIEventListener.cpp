#include "fightgame/view/widgets/UIEventListener.h"

#include "fightgame/view/widgets/WidgetParts.h"

namespace MavoGame {

UIEventListener* UIEventListener::Get(Engine::Node& go) {
  return go.GetOrAdd<UIEventListener>();
}

}  // namespace MavoGame
