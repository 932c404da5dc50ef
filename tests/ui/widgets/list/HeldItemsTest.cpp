// Lists that scripts fill in different ways count, grow, shrink and get sorted under a finger, or under somebody who
// types. A tap or what is typed may get lost where nothing tells which item a row has become, but hardly ever reaches
// another one, and never when the items have an id. In some of the lists items also get done, which gives them another
// template. A row that was pressed can't go over to that.

#include "engine/controls/InputField.h"
#include "ui/widgets/WidgetWorld.h"
#include "ui/widgets/groups/MVUIList.h"
#include "ui/widgets/list/MVUIListView.h"
#include "ui/widgets/pointer/MVUIEvent.h"

namespace {

// The game's side in Lua, loaded once per test. Begin deals one to nine new items and returns the
// id of one; Change takes a second off each item, makes one or two random changes and refills the
// list. Ids only grow, so they never repeat between rounds. Add marks an item as `changed` when
// its state differs from the one it was last added with, and the mark stays until the next Begin.
// An item toggled twice within one Change thus counts as unchanged. Removing stops at one item,
// because the picks need a list that isn't empty.
constexpr const char* kGame = R"(
  math.randomseed(7)
  local names = {"Ada", "Bo", "Cleo", "Dan", "Eve", "Finn", "Gus", "Hal", "Ida", "Jo", "Kim", "Leo"}
  local lastId = 100
  local function NewItem()
    lastId = lastId + 1
    return {uid = lastId, name = names[math.random(#names)] .. " " .. names[math.random(#names)],
            kind = math.random(9), left = math.random(30), points = math.random(50) * 10, isDone = false, wasDone = false}
  end

  -- Returns the id of one of the items.
  function Begin()
    items, firstId, changed = {}, lastId + 1, {}
    for i = 1, math.random(9) do items[i] = NewItem() end
    if math.random(2) == 1 then  -- they were sent off a second apart
      for i, item in ipairs(items) do item.left = i + 3 end
    end
    Refresh()
    return items[math.random(#items)].uid
  end

  local changes = {
    function() end,
    function() items[math.random(#items)].points = math.random(50) * 10 end,
    function() if #items > 1 then table.remove(items, math.random(#items)) end end,
    function() table.insert(items, math.random(#items + 1), NewItem()) end,
    function() table.sort(items, function(a, b) return a.points > b.points end) end,
  }
  function LetItemsGetDone()
    local function Toggle(item) item.isDone = not item.isDone end
    table.insert(changes, function() Toggle(items[math.random(#items)]) end)
    table.insert(changes, function()  -- and sink to the end
      Toggle(items[math.random(#items)])
      table.sort(items, function(a, b) return (a.isDone and a.uid + 1e6 or a.uid) < (b.isDone and b.uid + 1e6 or b.uid) end)
    end)
  end
  -- A second passes.
  function Change()
    for _, item in ipairs(items) do item.left = item.left - 1 end
    for i = 1, math.random(2) do changes[math.random(#changes)]() end
    Refresh()
  end
  function Has(id)
    for _, item in ipairs(items) do
      if item.uid == id then return not changed[id] end
    end
    return false
  end

  local function TemplateOf(item) return item.isDone and "done" or "row" end
  local function Fill(row, _, index)
    local item = items[index + 1]
    assert(row:Find(TemplateOf(item)), "The row has another template than its item.")
    row.name = "[" .. item.uid .. "]row"
    row:Find("text"):GetComponent("Text").text = Show(item, index + 1)
    row:Find("button"):GetComponent("MVUIEvent").onClick = function() heard = item.uid end
  end
  function Add(valueOf, hash)
    for i, item in ipairs(items) do
      changed[item.uid] = changed[item.uid] or item.wasDone ~= item.isDone
      item.wasDone = item.isDone
      if isView then
        list:AddItems(TemplateOf(item), true, { valueOf(item, i) }, Fill, hash)
      else
        list:AddItems(TemplateOf(item), { valueOf(item, i) }, Fill)
      end
    end
    if isView then list:UpdateView(false) else list:UpdateView() end
  end
)";

// One way for a script to fill its list: `show` is a Lua expression for a row's text, `add` the
// body of Refresh. Where only two limits are given, they hold for two templates as well: "by
// index" gets 0, 5, 0, 5.
struct Way {
  const char *name, *show, *add;
  double wrong, lost;                           // of 100 holds, at the most
  double wrongOfTwo = wrong, lostOfTwo = lost;  // with two templates
};

// GoogleTest finds this through the type of the argument, so it has to stay in the namespace of
// Way.
void PrintTo(const Way& way, std::ostream* out) {
  *out << way.name;
}

class HeldItems : public WidgetWorld, public testing::WithParamInterface<Way> {
 protected:
  void MakeList(bool isView) {
    const std::string parts =
        "<Image/><MVUILayout m_align='Auto'/>"
        "<Node name='button' size='60 40'><Image/><MVUIEvent/></Node>"
        "<Node name='field' size='60 40' place='80 0'><Image/><InputField/></Node>"
        "<Node name='text' place='-80 0'><Text takesHits='false'/></Node>";
    const std::string rows = "<Node name='row' size='300 50'>" + parts +
                             "<Node name='row'/></Node><Node name='done' size='300 60'>" + parts +
                             "<Node name='done'/></Node>";
    // Both strings leave two nodes open. The templates go into the inner one, and the three
    // closing tags below end it, the list and the window.
    const std::string list =
        isView ? "<Node name='list' size='300 700'><MVUIListView content='list/content' direction='Vertical'/><Node "
                 "name='content'>"
               : "<Node name='list'><MVUIList objectPanel='list/panel'/><Node name='panel' size='300 1'><MVUILayout "
                 "m_autoHeight='true'/>";
    window = Build("<Node name='Mail_uiwindow' size='1334 750'><MVUIWindow/><Image/><ViewBaseLua/>" + list + rows +
                   "</Node></Node></Node>");
    world.SetGlobal("isView", isView);
    // Add chooses the arguments of AddItems by `isView`, so that flag and `list` have to be set
    // together.
    isView ? world.SetGlobal("list", window->GetBelow<MVUIListView>())
           : world.SetGlobal("list", window->GetBelow<MVUIList>());
  }
  Node* RowOf(const std::string& id) const {
    for (const MVUIEvent* event : window->GetAllBelow<MVUIEvent>(false)) {
      Node* row = event->GetNode().Parent();
      if (row->Name() == "[" + id + "]row") return row;
    }
    return nullptr;
  }

  // Odd rounds keep a finger on the button during the changes; even ones tap the field first and
  // leave it focused. As `round % 3` gives one to three changes, every six rounds go through all
  // combinations.
  void HoldItemsOf(bool isView) {
    MakeList(isView);
    for (int round = 0; round < 500; ++round) {
      const std::string id = world.Run("heard = nil return Begin()");
      world.Step(2);
      Node* row = RowOf(id);
      ASSERT_TRUE(row);
      const bool isTap = round % 2;
      const Vector2 finger = OnScreen(row->Find(isTap ? "button" : "field"));
      Press(finger);
      if (!isTap) Release(finger);
      world.Step(2);
      ASSERT_TRUE(isTap || Engine::InputField::Focused());
      for (int change = 0; change <= round % 3; ++change) {
        world.Run("Change()");
        world.Step();
      }
      if (isTap) Release(finger);
      const bool isThere = world.Run("return Has(" + id + ")") == "True";
      std::string reached;
      if (isTap) {
        reached = world.Run("return heard or ''");
      } else if (const Engine::InputField* field = Engine::InputField::Focused()) {
        // Fill may have renamed the row meanwhile, so its name tells whose field has the focus
        // now. In "[105]row" the bracket is at 4, and the 3 characters from 1 on are "105".
        reached = field->GetNode().Parent()->Name();
        reached = reached.substr(1, reached.find(']') - 1);
        // Otherwise the focus could last into a later round and satisfy its check.
        Engine::InputField::Focused()->Deactivate();
      }
      ++holds;
      // Reaching another item is wrong, and so is reaching the pressed one after it has left or
      // changed its template. Reaching nothing is a loss only while the item is there; once it has
      // gone, that is the right outcome and counts as neither.
      wrong += !reached.empty() && (reached != id || !isThere);
      lost += reached.empty() && isThere;
    }
    Engine::DestroyNow(window);
  }

  Node* window = nullptr;
  int holds = 0, wrong = 0, lost = 0;
};

// Show and Refresh have to be defined before the first Begin, which calls them. Each limit is a
// percentage of 1000 holds, 500 for each kind of list, so 0.2 allows 2 of them and 35 allows 350.
TEST_P(HeldItems, StayUnderTheFingerAndTheKeyboard) {
  const Way& way = GetParam();
  world.Run(kGame);
  world.Run(std::string("function Show(item, place) return ") + way.show + " end function Refresh() " + way.add +
            " end");
  for (const int templates : {1, 2}) {
    SCOPED_TRACE(templates);
    holds = wrong = lost = 0;
    HoldItemsOf(true);
    HoldItemsOf(false);
    EXPECT_LE(100.0 * wrong / holds, templates == 1 ? way.wrong : way.wrongOfTwo);
    EXPECT_LE(100.0 * lost / holds, templates == 1 ? way.lost : way.lostOfTwo);
    EXPECT_THAT(TakeErrors(), testing::IsEmpty());
    // This extends the changes for good, so it has to come after the pass with one template.
    world.Run("LetItemsGetDone()");
  }
}

// A name ends in the id, so the text alone tells items apart. A countdown doesn't: of items sent
// off a second apart, the first shows 4 s and the second 5 s, and a second later the second shows
// the 4 s that the first had.
constexpr const char *kName = "item.name .. ' ' .. item.uid", *kCount = "'Scout ' .. item.left .. ' s'";
// The limits depend on what the value and the text tell together. Values that give only the place
// may lose 5 while the text has the id, but 75 once it counts down. "ids from 1 on" look like
// places at first: with firstId 101, uid 103 becomes 3. The hash function matters for the list
// view only, since Add doesn't pass it to MVUIList.
INSTANTIATE_TEST_SUITE_P(
    Ways, HeldItems,
    testing::Values(
        Way{"ids", kName, "Add(function(item) return item.uid end)", 0, 0},
        Way{"ids of kinds", "'Kind ' .. ('abcdefghi'):sub(item.kind, item.kind)",
            "Add(function(item) return item.kind end)", 1, 35},
        Way{"hashes", kCount, "Add(function(item) return item end, function(item) return item.uid end)", 0, 0},
        Way{"kept tables", kCount, "Add(function(item) return item end)", 0, 0},
        Way{"fresh tables with an id", kName, "Add(function(item) return {id = item.uid, name = item.name} end)", 0, 0},
        Way{"such that count down", kCount, "Add(function(item) return {id = item.uid, left = item.left} end)", 0, 0},
        Way{"ids from 1 on", kCount, "Add(function(item) return {id = item.uid - firstId + 1, left = item.left} end)",
            0, 10, 0.2, 20},
        Way{"marches", kCount, "Add(function(item) return {marchId = item.uid, kind = 1, left = item.left} end)", 0, 0},
        Way{"ids of several things", kCount,
            "Add(function(item) return {uid = item.uid, heroId = item.kind, points = item.points} end)", 0, 0},
        Way{"ranks of players", kCount,
            "Add(function(item, rank) return {rank = rank, player = {id = item.uid, name = item.name}} end)", 0, 0},
        Way{"numbered names", kName, "Add(function(item, i) return {id = i, name = item.name} end)", 0, 5},
        Way{"ranks of a later page that are called id", kName,
            "Add(function(item, i) return {id = i + 20, name = item.name} end)", 10, 60},
        Way{"times alone", kCount, "Add(function(item) return {left = item.left} end)", 3, 85},
        Way{"numbers of another name", kCount,
            "Add(function(item) return {no = item.uid, left = item.left, kind = item.kind} end)", 1, 5},
        Way{"arrays", kCount, "Add(function(item) return {item.uid, item.kind, item.left} end)", 1, 5},
        Way{"names and points", kName, "Add(function(item) return {name = item.name, points = item.points} end)", 1,
            10},
        Way{"bids", kName, "Add(function(item) return {name = item.name, bid = item.points, paid = item.kind < 3} end)",
            1, 5},
        Way{"kinds and points", "'Kind ' .. ('abcdefghi'):sub(item.kind, item.kind)",
            "Add(function(item) return {kind = item.kind, points = item.points} end)", 2, 15},
        Way{"by index", kName, "Add(function(item, i) return i - 1 end)", 0, 5},
        Way{"by index, counting", kCount, "Add(function(item, i) return i - 1 end)", 3, 75}));

}  // namespace
