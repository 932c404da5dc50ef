#include <algorithm>

#include "StoryTest.h"
#include "app/tour/Environment.h"
#include "engine/values/Numbers.h"

namespace {

using testing::Contains;
using testing::HasSubstr;
using testing::Not;

// A story of steps that wait for events, send them, branch and meet at random, with mistakes among them. Links lead
// only forward, so a story that still runs after its player has answered everything stands still.
class RandomStory {
 public:
  explicit RandomStory(int seed) : m_random(seed), m_count(m_random.Below(3, 12)) {
    for (int node = 0; node < m_count; ++node) AddNode(NameOf(node));
    for (int node = 0; node < m_count; ++node) AddLinks(node);
    AddLink("start", 0);
    if (Chance(30)) AddLink("start", 1);
  }

  std::string nodes, links;

 private:
  bool Chance(int percent) { return m_random.Below(0, 100) < percent; }
  static std::string NameOf(int node) { return "n" + std::to_string(node); }

  std::string Events(const std::string& field, int percent) {
    std::string items;
    while (Chance(percent))
      items += Engine::Format(R"(<Item value="{0}"/>)", std::string(1, "abcdefg"[m_random.Below(0, 7)]));
    return "<" + field + ">" + items + "</" + field + ">";
  }
  std::string Gate() { return Events("EnterEvents", 30) + Events("SendEvents", 50); }

  void AddNode(const std::string& name) {
    // The last two are mistakes: nothing to tap, and nothing at all.
    const std::string screens[] = {"Story/Screens/Welcome", "Story/Screens/Knock", "Story/Screens/BuildHint", ""};
    const std::string& screen = screens[m_random.Below(0, 2) + (Chance(15) ? 2 : 0)];
    const std::string bodies[] = {
        "<TalkNode name=\"{0}\" talkContext=\"" + screen + "\">" + Gate() + "</TalkNode>",
        "<OptionNode name=\"{0}\" UIPrefab=\"Story/Screens/Choice\"><exitList><Item/>" +
            std::string(Chance(80) ? "<Item/>" : "") + "</exitList></OptionNode>",
        "<SLG_EventNode name=\"{0}\">" + Gate() + "</SLG_EventNode>",
        "<EventUINode name=\"{0}\" UIPrefab=\"Story/Screens/BuildHint\">" + Gate() + "</EventUINode>",
        "<EventSoundNode name=\"{0}\" Clip=\"Music/Click_Common\">" + Gate() + "</EventSoundNode>",
        "<WaitNode name=\"{0}\"><data waitTime=\"" + std::to_string(m_random.Below(0, 4)) + "\"/></WaitNode>",
        "<TimelineNode name=\"{0}\"><TimelineInfo TimelinePrefab=\"Story/Screens/Arrival\" "
        "Duration=\"2\"/><ContinueList><Item>" +
            Events("ContinueNeedsEvents", 50) + "</Item></ContinueList></TimelineNode>",
        "<AVProVideoNode name=\"{0}\"><data path=\"Nowhere.video\"/></AVProVideoNode>",
    };
    nodes += Engine::Format(bodies[m_random.Below(0, std::ssize(bodies))], name);
    m_isOption.push_back(nodes.rfind("<OptionNode name=\"" + name) != nodes.npos);
  }

  void AddLink(const std::string& from, int to) {
    links += (links.empty() ? "" : " ") + from + ">" + (to >= m_count ? "end" : NameOf(to));
  }
  void AddLinks(int node) {
    const std::string exits[] = {NameOf(node) + (m_isOption[node] ? "/exitList#0" : "/exit"),
                                 NameOf(node) + "/exitList#1"};
    for (int exit = 0; exit <= m_isOption[node]; ++exit) {
      while (Chance(60)) AddLink(exits[exit], m_random.Below(node + 1, m_count + 2));
    }
  }

  Engine::Random m_random;
  int m_count;
  std::vector<bool> m_isOption;
};

class RandomStories : public StoryTest {
 protected:
  // Taps what is on the screen, with pauses, or closes it like a script that knows nothing of the story.
  void Act(Engine::Random& random) {
    std::vector<std::string> shown;
    for (const std::string path : {"Welcome(Clone)", "Knock(Clone)", "Choice(Clone)/knock", "Choice(Clone)/sneak"}) {
      if (Find(path)) shown.push_back(path);
    }
    if (shown.empty() || random.Below(0, 3) == 0) return Step(random.Below(1, 20));
    const std::string& path = shown[random.Below(0, std::ssize(shown))];
    random.Below(0, 20) == 0 ? Engine::Destroy(Find(Engine::Split(path, "/")[0])) : TapNode(path);
  }
};

TEST_F(RandomStories, EndOrNameWhatHoldsThemUp) {
  const int first = NumberFromEnvironment("SEED", 1), end = first + NumberFromEnvironment("RUNS", 40);
  for (int seed = first; seed < end; ++seed) {
    const RandomStory story(seed);
    Engine::Random random(seed);
    completions.clear();
    world.log.Clear();
    Play(story.nodes, story.links);
    const auto isOver = [&] { return !completions.empty(); };
    for (int move = 0; move < 300 && !isOver(); ++move) Act(random);
    const bool isNamed =
        !testing::Value(world.log.Texts(Engine::LogType::Warning), Not(Contains(HasSubstr("stands still"))));
    EXPECT_TRUE(isOver() || isNamed) << "SEED=" << seed << " RUNS=1, running: " << Running() << "\n"
                                     << story.nodes << "\n"
                                     << story.links;
    EXPECT_THAT(world.log.Texts(Engine::LogType::Exception), testing::IsEmpty()) << seed;
    EXPECT_EQ(completions.size(), isOver());
    if (!isOver()) Player().Skip();
    EXPECT_EQ(ListenerCount(), 0) << seed;
  }
}

}  // namespace
