#pragma once

#include <functional>
#include <memory>

namespace Engine {
class Node;
}

namespace MavoGame {

class Resource;

// One resource that is loaded to be instantiated. A load that is answered after its release, or after another load has
// taken its place, does not call back.
class HeldResource {
 public:
  // The callback always comes, unless the load is given up; it may come inside the call.
  void Load(int32_t resId, std::function<void()> onEnded);
  void Release();
  bool IsLoading() const { return m_load && !m_load->hasEnded; }
  // Null when the load has failed.
  Engine::Node* Instantiate(Engine::Node* parent) const;

 private:
  struct Request {
    std::shared_ptr<Resource> resource;
    bool hasEnded = false;
  };
  std::shared_ptr<Request> m_load;
};

}  // namespace MavoGame
