#include <gtest/gtest.h>

#include "engine/values/Listeners.h"
#include "engine/values/TypeInfo.h"
#include "support/GameWorld.h"

// Records whose functions use the record: freed while only scripts hold them, intact as soon as C++ does.
namespace Cycles {
namespace {

using namespace Engine;

struct Job : std::enable_shared_from_this<Job> {
  static inline int s_living = 0;
  static inline std::shared_ptr<Job> s_queued;
  static inline Job* s_watched = nullptr;
  static inline Callback<int32_t()> s_copied;

  int32_t m_size = 3;
  Callback<int32_t()> m_done, m_undescribed;
  Listeners<> m_onStep;
  Value m_any;
  Table m_parameters;
  std::vector<std::shared_ptr<Job>> m_parts;

  explicit Job(Callback<int32_t()> undescribed) : m_undescribed(std::move(undescribed)) { ++s_living; }
  ~Job() { --s_living; }
  void Queue() { s_queued = shared_from_this(); }
  void Watch() { s_watched = this; }
  void CopyDone() { s_copied = m_done; }

  static void Describe(TypeInfo<Job>& type) {
    type.Constructor<Callback<int32_t()>>()
        .Defaults(nullptr)
        .State<&Job::m_size>("size")
        .State<&Job::m_done>("done")
        .State<&Job::m_done>("doneAgain")
        .State<&Job::m_onStep>("onStep")
        .State<&Job::m_any>("any")
        .State<&Job::m_parameters>("parameters")
        .State<&Job::m_parts>("parts")
        .Method<&Job::Queue>("Queue")
        .Method<&Job::Watch>("Watch")
        .Method<&Job::CopyDone>("CopyDone");
  }
};

class RecordCycles : public testing::Test {
 protected:
  RecordCycles() {
    ClassRegistry::Instance().Add<Job>();
    Start();
  }
  ~RecordCycles() override {
    Job::s_queued = nullptr;
    Job::s_copied = {};
    if (scripts) scripts->Close();
  }
  void Start() {
    scripts = ScriptState::Make();
    Run("Job = Cycles.Job");
  }
  Value Run(const std::string& chunk) { return scripts->Load(chunk, "test")(); }
  void Collect() { Run("collectgarbage() collectgarbage() collectgarbage()"); }

  GameWorld world;
  std::shared_ptr<ScriptState> scripts;
};

constexpr const char* kCycles[] = {
    "j.done = function() return j.size end",
    "j.onStep:Add(function() return j end)",
    "j.any = {job = j}",
    "j.parameters.owner = {job = j}",
    "local part = Job() part.done = function() return j, part end j.parts = {part}",
    "local twin = Job() local function both() return j, twin end j.done, twin.done = both, both",
};

TEST_F(RecordCycles, TheCollectorFreesThem) {
  for (const std::string cycle : kCycles) {
    Run("local j = Job() " + cycle + " kept = j");
    Collect();
    EXPECT_GT(Job::s_living, 0) << cycle;
    Run("kept = nil");
    Collect();
    EXPECT_EQ(Job::s_living, 0) << cycle;
  }
}

TEST_F(RecordCycles, TheyStayFewWithoutAnybodyAskingForACollection) {
  Run("for i = 1, 50000 do local j = Job() j.done = function() return j.size end end");
  EXPECT_LT(Job::s_living, 2000);
}

// The function also uses a second record, which must not be finalized either.
TEST_F(RecordCycles, ARecordThatCppTakesOverKeepsItsFunctions) {
  Run("local j, other = Job(), Job() j.done = function() return j.size + other.size end kept = j");
  for (int round = 0; round < 2; ++round) {
    Collect();
    Run("kept:Queue() kept = nil");
    Collect();
    EXPECT_EQ(Job::s_queued->m_done(), 6);
    scripts->SetGlobal("kept", RecordOf(std::exchange(Job::s_queued, nullptr)));
  }
  Run("kept = nil");
  Collect();
  EXPECT_EQ(Job::s_living, 0);
}

TEST_F(RecordCycles, AFunctionThatOthersHoldTooStays) {
  Run("local j = Job() j.done = function() return j.size end collectgarbage() j:CopyDone()");
  Collect();
  EXPECT_EQ(Job::s_copied(), 3);

  Run("local j = Job() j.done = function() return j.size + 1 end shared = j.done");
  Collect();
  const ScriptFunction function = scripts->Global("shared").Get<ScriptFunction>();
  Run("shared = nil");
  Collect();
  EXPECT_EQ(function.Invoke<int32_t>(), 4);
}

TEST_F(RecordCycles, CppMayCallThroughAPlainPointer) {
  Run("local j = Job() j.done = function() return j.size end j:Watch() kept = j");
  Collect();
  EXPECT_EQ(Job::s_watched->m_done(), 3);
}

TEST_F(RecordCycles, TheyKeepNoStateThatWasSetAside) {
  std::vector<std::string> chunks(std::begin(kCycles), std::end(kCycles));
  chunks.push_back("Job(function() end)");
  chunks.push_back("global = Job(function() return global end)");
  for (const std::string& chunk : chunks) {
    Run("j = Job() " + chunk);
    scripts = nullptr;
    EXPECT_EQ(Job::s_living, 0) << chunk;
    Start();
  }
}

TEST_F(RecordCycles, AStateSetAsideServesACopyOfTheCallback) {
  Run("j = Job() j.done = function() return j.size end j:CopyDone()");
  scripts = nullptr;
  EXPECT_EQ(Job::s_copied(), 3);
  Job::s_copied = {};
  Start();
  EXPECT_EQ(Job::s_living, 0);
}

}  // namespace
}  // namespace Cycles
