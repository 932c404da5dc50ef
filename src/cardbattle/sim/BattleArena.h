#pragma once

#include <memory>
#include <typeindex>
#include <unordered_map>
#include <unordered_set>
#include <utility>
#include <vector>

// Owns the units, cards, skills and buffs of one battle until the battle is released. They know each other by plain
// pointers, which stay valid after a death, a removal or the end of a buff: timers and callbacks may still ask.
//
// An on-hook battle runs for days, so its arena recycles the places of what has been retired. A retired object stays as
// it is until a sweep finds that it was retired before the sweep before and that nobody alive needs it; and even then
// until New makes another object of its class there. So whoever still knows it finds an object of that class, never
// freed memory.
//
// What comes and goes with every cast (skill players, movers, bullets) does not belong here: those are shared by
// whoever still needs them.
class BattleArena {
 public:
  BattleArena() = default;
  BattleArena(const BattleArena&) = delete;
  BattleArena& operator=(const BattleArena&) = delete;

  template <class T, class... Args>
  T* New(Args&&... args) {
    if (!m_recycles) return Keep(m_objects, std::make_shared<T>(std::forward<Args>(args)...));
    static_assert(alignof(T) <= __STDCPP_DEFAULT_NEW_ALIGNMENT__);
    T* object = new (FindPlace(typeid(T), sizeof(T))) T(std::forward<Args>(args)...);
    Family& family = m_openFamily ? *m_openFamily : m_families[object];
    family.push_back({typeid(T), std::shared_ptr<T>(object, [](T* ended) { std::destroy_at(ended); })});
    return object;
  }

  // From now on; what there is already stays. Without it the next four only make things.
  void Recycle() { m_recycles = true; }

  // What `make` makes retires together with its result, as a unit's card and skills do with the unit.
  template <class Make>
  auto* NewFamily(const Make& make) {
    Family family;
    const auto close = [this](Family*) { m_openFamily = nullptr; };
    const std::unique_ptr<Family, decltype(close)> open(m_openFamily = &family, close);
    auto* head = make();
    if (m_recycles) m_families[head] = std::move(family);
    return head;
  }
  void Join(const void* object, const void* head);  // the object retires with that family, too
  void Retire(const void* head);                    // nothing when it is part of another's family
  void Sweep(const std::unordered_set<const void*>& needed);

  size_t CountPlaces() const { return m_places.size(); }

 private:
  struct Object {
    std::type_index type;
    std::shared_ptr<void> share;
  };
  using Family = std::vector<Object>;
  struct Retired {
    Family family;
    bool has_rested = false;  // since the sweep before
  };

  template <class T>
  static T* Keep(std::vector<std::shared_ptr<void>>& objects, std::shared_ptr<T> object) {
    T* place = object.get();
    objects.push_back(std::move(object));
    return place;
  }
  void* FindPlace(std::type_index type, size_t size);

  std::vector<std::unique_ptr<std::byte[]>> m_places;  // freed after all objects
  std::vector<std::shared_ptr<void>> m_objects;
  bool m_recycles = false;
  Family* m_openFamily = nullptr;
  std::unordered_map<const void*, Family> m_families;
  std::vector<Retired> m_retired;
  std::unordered_map<std::type_index, std::vector<std::shared_ptr<void>>> m_idle;
};
