#pragma once

#include <memory>
#include <vector>

#include "cardbattle/view/ShownThing.h"

namespace CardView {

// The picture of one buff that has a life of its own: a link, a totem, packages, a bar that runs down, a cloak.
class ShownPicture : public ShownObject {
 public:
  virtual void SetNumber(int32_t /*number*/) {}
  virtual void ThrowPackage(const LogicCharacter& /*receiver*/) {}
  virtual void End(bool atOnce) = 0;
};

// The pictures that are on the screen. A skip and a release end them all, because then their buffs cannot.
class BuffPictures {
 public:
  Shown Show(BuffPicture kind, const BSMBuffBase& buff, const LogicCharacter* other, int32_t number);
  ShownPicture* Find(const Shown& picture) const;  // null once it has ended
  void End(const Shown& picture, bool atOnce);     // one that fades stays known until it is ended at once
  void EndAll();

 private:
  std::vector<std::shared_ptr<ShownPicture>> m_pictures;
};

}  // namespace CardView
