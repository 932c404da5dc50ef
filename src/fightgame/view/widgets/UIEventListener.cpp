/*
 * Hands out a node's listener, adding one on first use.
 */
#include "fightgame/view/widgets/UIEventListener.h"

namespace MavoGame {

UIEventListener* UIEventListener::Get(Engine::Node& go) {
  return go.GetOrAdd<UIEventListener>();
}

}  // namespace MavoGame
