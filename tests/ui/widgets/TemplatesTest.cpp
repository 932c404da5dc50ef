/*
 * Writes components as template text, builds nodes from that text again and checks that nothing
 * was lost. The first test goes through the registered component classes and changes the fields it
 * knows how to change, so a new widget is covered without being named here. The second takes a
 * whole window through the same way and compares text with text.
 */
#include "ui/widgets/WidgetWorld.h"

namespace {

using Engine::Value;
using Kind = Engine::Type::Kind;

class WidgetTemplates : public WidgetWorld {
 protected:
  // Another value than the present one, for the kinds of which that can be said without knowing the field.
  static std::optional<Value> OtherValue(const Engine::Type& type, const Value& present) {
    switch (type.kind) {
      case Kind::Bool:
        return !*present.AsBool();
      case Kind::Integer:
        return *present.AsInt64() + 1;
      case Kind::Float:
        return *present.AsDouble() + 0.5;
      case Kind::Text:
        return "other";
      case Kind::Vector2:
        return Vector2{3, 4};
      case Kind::Enumeration:
        // A field that already holds the last member keeps its value. That weakens the check for
        // this field but can't make it fail.
        return type.enumInfo().Members().back().number;
      default:
        // Kinds such as references, lists and records have no value that could be made up here, so
        // the caller skips them.
        return std::nullopt;
    }
  }

  // Writing and reading back go through this same filter. The place is counted from the pointer
  // that `fromObject` gives, not from the Component pointer itself.
  template <class Visit>
  static void ForStoredFields(Engine::Component& component, const Visit& visit) {
    for (const Engine::FieldInfo& field : component.Class().Fields()) {
      if (field.isStored && field.type->write) visit(field, field.PlaceIn(component.Class().fromObject(&component)));
    }
  }
};

TEST_F(WidgetTemplates, EveryComponentSurvivesWritingAndReading) {
  int tried = 0;
  for (const Engine::ClassInfo* info : Engine::ClassRegistry::Instance().Classes()) {
    // Classes that can't be created, that are no components or that belong to the engine are
    // passed over.
    if (!info->create || !info->Is(Engine::ClassOf<Engine::Component>()) || info->FullName().starts_with("Engine."))
      continue;
    SCOPED_TRACE(info->FullName());
    Node* node = world.Make("a");
    // Nothing that waits for an active node can run and change the fields between writing and
    // comparing.
    node->SetActive(false);
    std::map<std::string, Value> written;
    ForStoredFields(*node->Add(*info), [&](const Engine::FieldInfo& field, void* place) {
      const std::optional<Value> other = OtherValue(*field.type, field.type->read(place));
      if (!other) return;
      field.type->write(place, *other);
      // The value is read back instead of keeping `other`, because a field may store something
      // different from what it was given.
      written[std::string(field.name)] = field.type->read(place);
    });
    const std::string text = Engine::WriteTemplate(*node);
    const Node* copy = Build(text);
    ForStoredFields(*copy->Get(info->FullName()), [&](const Engine::FieldInfo& field, void* place) {
      const auto value = written.find(std::string(field.name));
      EXPECT_TRUE(value == written.end() || value->second == field.type->read(place)) << field.name << " of " << text;
    });
    EXPECT_THAT(TakeErrors(), testing::IsEmpty());
    ++tried;
  }
  // Without this the test would also pass on a registry that is nearly empty.
  EXPECT_GT(tried, 60);
}

// References, lists and records, as a real window has them.
TEST_F(WidgetTemplates, TheSampleWindowIsWrittenAsItWasRead) {
  GameWorld::UseResourcesOfGame();
  const auto* content = Engine::Resources::Load<Engine::Template>("prefab/ui/ui_window/Widgets_uiwindow");
  ASSERT_TRUE(content);
  Node* hidden = world.Make("hidden");
  hidden->MakeRect();
  hidden->SetActive(false);
  const std::string text = Engine::WriteTemplate(*content);
  // The parent is inactive, so the window is written again without having been shown.
  EXPECT_EQ(Engine::WriteTemplate(*Build(text, hidden)), text);
  EXPECT_THAT(TakeErrors(), testing::IsEmpty());
}

}  // namespace
