#pragma once

#include <string>
#include <utility>
#include <vector>

#include "engine/phone/Service.h"

namespace Engine {

// Links elsewhere on the phone that open the game.
struct DeepLinks : OutsideService<DeepLinks> {
  using Link = Dictionary<std::string, std::string>;  // what stands in it, in its order

  // A device reports the link that opened the game before the game has started, and one may come during a reload. What
  // nobody has heard waits for the next listener.
  class Event : private ServiceEvent<Link> {
   public:
    using Listeners::Count, Listeners::Listener, Listeners::Remove;

    Listener AddOnce(Listener listener) {
      Listener added = Listeners::AddOnce(std::move(listener));
      for (const Link& link : std::exchange(m_unheard, {})) added(link);
      return added;
    }
    void operator()(Link link) const {
      const auto hear = [this](const Link& checked) {
        IsEmpty() ? m_unheard.push_back(checked) : Listeners::operator()(checked);
      };
      BringIn(hear, std::tuple(std::move(link)));
    }

   private:
    mutable std::vector<Link> m_unheard;
  };
  Event activated;
};

}  // namespace Engine
