/*
 * Plays random story graphs with random input and checks that a story either completes or is named
 * in a warning as standing still. RandomStory turns a seed into the two strings that Play takes,
 * the nodes as XML and the links as "from>to" pairs. Act then makes one move at a time, a tap, a
 * drag, some frames or an outside event, until one of the two outcomes shows. The same seed feeds
 * the story and the moves, so a failure is repeated by setting SEED to the printed number and RUNS
 * to 1.
 */
#include <utility>

#include "StoryTest.h"
#include "app/tour/Environment.h"
#include "base/runtime/FG_EventSystemMgr.h"
#include "engine/values/Numbers.h"

namespace {

using testing::Contains;
using testing::HasSubstr;

// A story of steps of all kinds, which wait for events, send them, branch and meet at random, with mistakes among them.
// Links lead only forward, so a story that still runs after its player has answered everything stands still.
class RandomStory {
 public:
  // All nodes are made before the first link, since AddLink compares its target with the number of
  // nodes made so far. Targets begin at node + 1, which keeps links forward, and run to count + 1,
  // so with 5 nodes both 5 and 6 become "end".
  explicit RandomStory(int seed) : m_random(seed) {
    const int count = m_random.Below(2, 12);
    for (int node = 0; node < count; ++node) AddNode("n" + std::to_string(node));
    for (int node = 0; node < count; ++node) {
      // An exit gets a link for each draw in a row that succeeds, so 45 of 100 exits lead nowhere
      // and others lead to several nodes at once.
      for (const std::string& exit : m_exits[node]) {
        while (Chance(55)) AddLink("n" + std::to_string(node) + "/" + exit, m_random.Below(node + 1, count + 2));
      }
    }
    // The ground is written straight into the string and not counted in m_exits, so no random link
    // can lead back to it.
    nodes += R"(<LoadResNode name="ground" ResPrefab="Story/Village/Ground"/>)";
    for (int branch = m_random.Below(1, 4); branch > 0; --branch) AddLink("ground", m_random.Below(0, 3));
  }

  // The story opens with the ground, because the SLG nodes work on the village that it loads.
  std::string nodes, links = "start>ground";

 private:
  bool Chance(int percent) { return m_random.Below(0, 100) < percent; }
  std::string OneOf(std::initializer_list<const char*> values) {
    return values.begin()[m_random.Below(0, static_cast<int32_t>(values.size()))];
  }
  // Writes a list of events under the given field. It may be empty or hold one event twice, and
  // percent must stay below 100 or the loop would not end.
  std::string Events(const std::string& field, int percent) {
    std::string items;
    while (Chance(percent)) items += "<Item value=\"" + OneOf({"a", "b", "c", "d", "e"}) + "\"/>";
    return "<" + field + ">" + items + "</" + field + ">";
  }
  std::string Gate() { return Events("EnterEvents", 25) + Events("SendEvents", 50); }

  // Appends one node of a random kind and its exits. The whole table is built on each call, so the
  // random values of all kinds are drawn before one is picked.
  void AddNode(const std::string& name) {
    struct Kind {
      std::string type, fields, body;
      std::vector<std::string> exits = {"exit"};
    };
    // The last screen has nothing to tap, and the last building doesn't exist.
    const std::string screen = "Story/Screens/" + OneOf({"Welcome", "Knock", "Sneak", "Gate", "BuildHint"}) + "\"";
    // Closes the attribute that the table entry leaves open and adds a second one. "1" is listed
    // twice, so half the draws name that building.
    const std::string building = OneOf({"1", "1", "2", "7"}) + "\" AnimationDuration=\"0.3\"";
    const Kind kinds[] = {
        {"TalkNode", "talkContext=\"" + screen, Gate()},
        {"TalkNode", "talkContext=\"" + screen, Gate()},
        {"OptionNode",
         R"(UIPrefab="Story/Screens/Choice")",
         "<exitList><Item/><Item/></exitList>",
         {"exitList#0", "exitList#1"}},
        {"EventUINode", R"(UIPrefab="Story/Screens/BuildHint")", Gate()},
        {"EventSoundNode", R"(Clip="Music/Click_Common")", Gate()},
        {"WaitNode", "", "<data waitTime=\"" + OneOf({"0", "1", "3"}) + "\"/>"},
        {"TimelineNode", "",
         R"(<TimelineInfo TimelinePrefab="Story/Screens/Arrival" Duration="2"/><ContinueList><Item>)" +
             Events("ContinueNeedsEvents", 50) + "</Item></ContinueList>"},
        {"AVProVideoNode", "", R"(<data path="Nowhere.video"/>)"},
        {"FightGameNode", R"(mapId="1")", ""},
        {"SLG_EventNode", "", Gate()},
        {"SLG_BuildNode",
         R"(BuildPrefab="Story/Village/Farm" BuildingId="2" BuildPos="5 2.5")",
         Gate(),
         {"BuildSuccess", "BuildFail"}},
        {"SLG_UpLevelNode", R"(TargetNewPrefab="Story/Village/Manor" TargetId=")" + building, Gate()},
        {"SLG_BattleNode", "TargetId=\"" + building, Gate()},
        {"SLG_CombineNode",
         R"(TargetId1="2" CombineNewPrefab="Story/Village/Manor" NewBuildId="1" TargetId2=")" + building, Gate()},
        {"SLG_WeakGuideNode", R"(GuidePrefab="Story/Screens/Confirm" TargetId=")" + OneOf({"1", "7"}) + "\"", Gate()},
    };
    // TalkNode fills two of the fifteen rows, which makes a talk twice as likely as any other
    // kind.
    const Kind& kind = kinds[m_random.Below(0, static_cast<int32_t>(std::size(kinds)))];
    nodes += "<" + kind.type + " name=\"" + name + "\" " + kind.fields + ">" + kind.body + "</" + kind.type + ">\n";
    // The index in m_exits is the number in the node's name, so nodes have to be added in the
    // order of their numbers.
    m_exits.push_back(kind.exits);
  }

  void AddLink(const std::string& from, int to) {
    links += " " + from + ">" + (to < std::ssize(m_exits) ? "n" + std::to_string(to) : "end");
  }

  Engine::Random m_random;
  std::vector<std::vector<std::string>> m_exits;  // of each node
};

class RandomStories : public StoryTest {
 protected:
  // Only notes that a fight has begun. Act ends it some moves later, so the story really has to
  // wait for it.
  RandomStories() {
    // The fight's scripts.
    MavoGame::FG_EventSystemMgr::Instance()->AddListener(MavoGame::FG_GameEvent::StartGame,
                                                         [this](const Engine::Value&) { isFighting = true; });
  }

  // Makes one random move. Cases 6 and 7 fall to the default, so two of eight moves tap something
  // that is on the screen, if anything is.
  void Act(Engine::Random& random) {
    const auto point = [&] { return OnGround(random.Between(0.0f, 8.0f), random.Between(0.0f, 8.0f)); };
    std::vector<std::string> shown;
    for (const std::string path :
         {"Welcome(Clone)", "Knock(Clone)", "Sneak(Clone)", "Gate(Clone)", "Choice(Clone)/knock", "Choice(Clone)/sneak",
          "Confirm(Clone)/buttons/confirm", "Confirm(Clone)/buttons/refuse"}) {
      if (Find(path)) shown.push_back(path);
    }
    const std::string path = shown.empty() ? "" : shown[random.Below(0, std::ssize(shown))];
    switch (random.Below(0, 8)) {
      case 0:
        return Step(random.Below(1, 30));
      case 1:
        return Tap(OnGround(2, 5));  // the house
      case 2:
        return Tap(point());
      case 3:
        return Drag(point(), point());
      case 4:
        // Clears the flag while reading it, so one StartGame is answered by at most one GameOver.
        if (std::exchange(isFighting, false)) {
          MavoGame::FG_EventSystemMgr::Instance()->DispatchEvent(MavoGame::FG_GameEvent::GameOver,
                                                                 random.Below(0, 2) > 0);
        }
        return;
      case 5:  // like a script that knows nothing of the story
        // Destroys the whole screen and not just the button: "Choice(Clone)/knock" is cut to
        // "Choice(Clone)".
        if (!path.empty() && random.Below(0, 5) == 0) Engine::Destroy(Find(Engine::Split(path, "/")[0]));
        return Step();
      default:
        return path.empty() ? Step() : TapNode(path);
    }
  }

  bool isFighting = false;
};

TEST_F(RandomStories, EndOrNameWhatHoldsThemUp) {
  const int first = NumberFromEnvironment("SEED", 1), end = first + NumberFromEnvironment("RUNS", 40);
  for (int seed = first; seed < end; ++seed) {
    const RandomStory story(seed);
    Engine::Random random(seed);
    // All seeds share one fixture, so completions and messages of the story before would otherwise
    // count for this one.
    completions.clear();
    world.log.Clear();
    Play(story.nodes, story.links);
    const auto isNamed = [&] {
      return testing::Value(world.log.Texts(Engine::LogType::Warning), Contains(HasSubstr("stands still")));
    };
    // The limit only stops a story that neither ends nor gets named, which the next check then
    // reports.
    for (int move = 0; move < 3000 && completions.empty() && !isNamed(); ++move) Act(random);
    EXPECT_TRUE(!completions.empty() || isNamed()) << "SEED=" << seed << " RUNS=1, running: " << Running() << "\n"
                                                   << story.nodes << story.links;
    EXPECT_THAT(world.log.Texts(Engine::LogType::Exception), testing::IsEmpty()) << seed;
    // A story that stands still is skipped, so both outcomes must give exactly one completion and
    // leave no listener on the bus.
    if (completions.empty()) Player().Skip();
    EXPECT_EQ(completions.size(), 1u) << seed;
    EXPECT_EQ(ListenerCount(), 0) << seed;
  }
}

}  // namespace
