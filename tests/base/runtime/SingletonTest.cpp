/*
 * Checks that a registry forwards Init and Destroy to all its singletons but updates only to those
 * created for it, and that creating an instance twice gives the first one again.
 */
#include "base/runtime/Singleton.h"

#include <gtest/gtest.h>

using MavoGame::ServerSingleton;

namespace {

std::string trace;

// The letter makes a separate type, and so a separate instance, for every singleton in the trace.
template <char Name>
struct Traced : ServerSingleton<Traced<Name>> {
  void Init() override { trace += std::string("i") + Name; }
  void Update(float, float) override { trace += std::string("u") + Name; }
  void FixedUpdate() override { trace += std::string("f") + Name; }
  void Destroy() override { trace += std::string("d") + Name; }
};

struct Registry : MavoGame::SingletonManager<Registry> {};

TEST(Singleton, ARegistryDrivesThoseThatWantIt) {
  EXPECT_EQ(Traced<'a'>::Instance(), nullptr);
  Registry* registry = Registry::Instance();
  Traced<'a'>* first = Traced<'a'>::CreateInstance(true);
  EXPECT_EQ(Traced<'a'>::CreateInstance(false), first);
  // The second call's false does not change the setting of the existing instance.
  EXPECT_TRUE(first->AutoUpdate());
  registry->AddSingleton("a", first);
  registry->AddSingleton("b", Traced<'b'>::CreateInstance(false));
  registry->AddSingleton("a", Traced<'c'>::CreateInstance(true));  // the name is taken
  registry->Init();
  registry->Update(0, 0);
  registry->FixedUpdate();
  registry->Destroy();
  registry->Destroy();
  // Both are initialised and destroyed, only a is updated, c is absent, and the second Destroy
  // adds nothing.
  EXPECT_EQ(trace, "iaibuafadadb");
}

}  // namespace
