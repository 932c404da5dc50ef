#include "engine/values/Listeners.h"

#include <gmock/gmock.h>

#include <optional>
#include <string>

namespace Engine {
namespace {

struct Ear {
  std::string heard;
  void Hear(int32_t number) { heard += std::to_string(number); }
  void Note(int32_t) { heard += "!"; }
  bool IsOdd(int32_t number) const { return number % 2 == 1; }
};

void Ignore(int32_t) {}

TEST(Callback, EqualByObjectAndMethod) {
  Ear ear, other;
  using OnNumber = Callback<void(int32_t)>;
  EXPECT_EQ(OnNumber(&ear, &Ear::Hear), OnNumber(&ear, &Ear::Hear));
  EXPECT_NE(OnNumber(&ear, &Ear::Hear), OnNumber(&ear, &Ear::Note));
  EXPECT_NE(OnNumber(&ear, &Ear::Hear), OnNumber(&other, &Ear::Hear));
  EXPECT_EQ(OnNumber(Ignore), OnNumber(&Ignore));
  const auto makeLambda = [&] { return OnNumber([&ear](int32_t) { ear.heard = "x"; }); };
  const OnNumber lambda = makeLambda();
  EXPECT_EQ(lambda, OnNumber(lambda));
  EXPECT_NE(lambda, makeLambda());
  EXPECT_EQ(OnNumber(), nullptr);
}

TEST(Callback, ResultsAndEmptyPlaces) {
  Ear ear;
  Callback<bool(int32_t)> test(&ear, &Ear::IsOdd);
  EXPECT_TRUE(test(3));
  test = nullptr;
  EXPECT_TRUE(test.IsEmpty());
  EXPECT_FALSE(test.IsDead());
  EXPECT_FALSE(test(3));
  EXPECT_TRUE((Callback<void()>(static_cast<Ear*>(nullptr), [] {}).IsDead()));
}

TEST(Callback, MayReplaceItselfWhileItRuns) {
  std::string text;
  Callback<void()> callback;
  callback = [&callback, &text, long_ = std::string(40, 'a')] {
    callback = nullptr;
    text = long_;
  };
  callback();
  EXPECT_EQ(text.size(), 40u);
}

TEST(Listeners, InOrderWithDuplicatesUnlessOnce) {
  Ear ear;
  Listeners<int32_t> event;
  event.Add(&ear, &Ear::Hear);
  event.Add(&ear, &Ear::Note);
  event.Add(&ear, &Ear::Hear);
  event.AddOnce(&ear, &Ear::Note);
  event(1);
  EXPECT_EQ(ear.heard, "1!1");
  EXPECT_TRUE(event.Remove(&ear, &Ear::Hear));  // the last one
  event(2);
  EXPECT_EQ(ear.heard, "1!12!");
  event.Set(Listeners<int32_t>::Listener(&ear, &Ear::Note));
  event(3);
  EXPECT_EQ(ear.heard, "1!12!!");
  EXPECT_FALSE(event.Remove(&ear, &Ear::Hear));
}

TEST(Listeners, LambdasAreTakenOffByWhatAddGave) {
  int calls = 0;
  Listeners<> event;
  const auto added = event.Add([&calls] { ++calls; });
  event();
  EXPECT_TRUE(event.Remove(added));
  event();
  EXPECT_EQ(calls, 1);
}

TEST(Listeners, CallTheListAsItStood) {
  std::string order;
  auto event = std::make_optional<Listeners<>>();
  Listeners<>::Listener second;
  event->Add([&] {
    order += "a";
    event->Remove(second);
    event->Add([&] { order += "c"; });
    event->Set([&] { order += "d"; });
  });
  second = event->Add([&] { order += "b"; });
  (*event)();
  EXPECT_EQ(order, "ab");
  (*event)();
  EXPECT_EQ(order, "abd");

  event->Add([&] { event.reset(); });
  event->Add([&] { order += "e"; });
  (*event)();
  EXPECT_EQ(order, "abdde");
}

TEST(Listeners, AnErrorEndsTheCall) {
  int calls = 0;
  Listeners<> event;
  event.Add([] { throw std::runtime_error("no"); });
  event.Add([&calls] { ++calls; });
  EXPECT_THROW(event(), std::runtime_error);
  EXPECT_EQ(calls, 0);
}

}  // namespace
}  // namespace Engine
