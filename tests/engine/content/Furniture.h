/*
 * Supplies components and a record whose fields cover the kinds that templates can store: plain
 * values, an enum, lists, references to nodes, components and assets, and shared records. Describe
 * ties a field to its name in the text, and reading, writing and copying go by these names. A test
 * has to call DescribeFurniture before it reads a template that names Slider or Cupboard.
 */
#pragma once

#include <memory>
#include <string>
#include <vector>

#include "engine/content/BasicAssets.h"
#include "engine/scene/Component.h"
#include "engine/scene/Node.h"
#include "engine/values/Curve.h"
#include "engine/values/Listeners.h"
#include "engine/values/TypeInfo.h"
#include "support/EngineClasses.h"

// Components with every kind of stored field.
enum class Wood { Oak, Pine, Birch };

// A record, not a component. Through "behind" it can hold another of its kind, to any depth and
// even itself, so code that walks it needs a limit.
struct Drawer {
  std::string label;
  Engine::Ref<Engine::Node> content;
  std::vector<int32_t> coins;
  std::shared_ptr<Drawer> behind;
  static void Describe(Engine::TypeInfo<Drawer>& type) {
    type.Field<&Drawer::label>("label")
        .Field<&Drawer::content>("content")
        .Field<&Drawer::coins>("coins")
        .Field<&Drawer::behind>("behind");
  }
};

class Slider : public Engine::Component {
 public:
  static void Describe(Engine::TypeInfo<Slider>& type) {
    type.Base<Component>().Field<&Slider::fill>("fill").Field<&Slider::value>("value");
  }
  Engine::Ref<Engine::Node> fill;
  float value = 0.5f;
  // Left out of Describe, so a copy starts with 0 whatever the original had.
  int touches = 0;  // not stored
};

class Cupboard : public Engine::Component {
 public:
  static void Describe(Engine::TypeInfo<Cupboard>& type) {
    type.Base<Component>()
        .Field<&Cupboard::wood>("wood")
        .Field<&Cupboard::colour>("colour")
        .Field<&Cupboard::place>("place")
        .Field<&Cupboard::name>("title")
        .Field<&Cupboard::isOpen>("isOpen")
        .Field<&Cupboard::drawers>("drawers")
        .Field<&Cupboard::handles>("handles")
        .Field<&Cupboard::top>("top")
        .Field<&Cupboard::curve>("curve")
        .Field<&Cupboard::text>("text")
        .Field<&Cupboard::locks>("locks");
  }
  // One curve is shared by the cupboards that haven't been given another. Copying recognises it by
  // its pointer, so this must return the same object on each call.
  static const std::shared_ptr<Engine::Curve>& DefaultCurve() {
    static const auto curve =
        std::make_shared<Engine::Curve>(std::vector<Engine::CurveKey>{{0, 0, 0, 1}, {1, 1, 1, 0}});
    return curve;
  }
  Wood wood = Wood::Oak;
  Engine::Colour colour{1, 1, 1, 1};
  Engine::Vector3 place;
  std::string name;
  bool isOpen = false;
  std::vector<Drawer> drawers;
  std::vector<Engine::Ref<Slider>> handles;
  Drawer top;
  std::shared_ptr<Engine::Curve> curve = DefaultCurve();
  Engine::Ref<Engine::TextAsset> text;
  // Its elements can't be bound to a bool&, which makes it a case of its own for code that handles
  // lists.
  std::vector<bool> locks;
};

inline void DescribeFurniture() {
  Engine::ClassRegistry& registry = EngineClasses();
  registry.Add<Slider>();
  registry.Add<Cupboard>();
}
