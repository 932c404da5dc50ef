/*
 * Checks widgets that switch a node's position, size, activity, icon or text by the name of a
 * status. Most tests parse a small XML description, set a status by name and look at what the node
 * shows afterwards. Parse writes the parsed node as a template and builds a new one from it, so
 * those expectations hold for statuses that have survived being written and read. The last test
 * covers how a group collects the statuses below its node.
 */
#include <pugixml.hpp>

#include "engine/canvas/Image.h"
#include "engine/canvas/Shadow.h"
#include "engine/text/Text.h"
#include "ui/widgets/WidgetWorld.h"
#include "ui/widgets/layout/MVUILayout.h"
#include "ui/widgets/pictures/MVIcon.h"
#include "ui/widgets/status/MVUIStatusText.h"
#include "ui/widgets/text/MVDynDoc.h"
#include "ui/widgets/text/TextEffects.h"

namespace {

using testing::ElementsAre;
using testing::IsEmpty;

class WidgetStatus : public WidgetWorld {
 protected:
  // The statuses of the description, on a node that has been through a template since.
  template <class Status>
  Status* Parse(const std::string& description, const std::string& components = "") {
    // The xml_node handles point into this local document, so ParseStatus has to finish with them
    // before Parse returns.
    pugi::xml_document document;
    document.load_string(description.c_str());
    const pugi::xml_node element = document.first_child();
    const std::vector<pugi::xml_node> statuses(element.begin(), element.end());
    Node* node = Build("<Node name='a' place='5 6' size='9 9'>" + components + "</Node>");
    // An element without st_name is handed over as an empty node, which means that the node has no
    // names of its own; its child elements are passed on either way.
    node->Add<Status>()->ParseStatus(element.attribute("st_name") ? element : pugi::xml_node(), statuses);
    return Build(Engine::WriteTemplate(*node))->Get<Status>();
  }
};

TEST_F(WidgetStatus, WithoutOtherStatusesANodeIsShownOnlyUnderItsOwnNames) {
  // The list is split at commas and trimmed. The second "a" is reported and dropped, and "*" is
  // appended for all other names, so "c" ends there and moves the node to (-100, -100).
  auto* status = Parse<MVUIStatusTrans>("<n st_name='a, b,a'/>");
  EXPECT_THAT(TakeErrors(), ElementsAre("MVUIStatusTrans error: duplicate status (status重复)"));
  EXPECT_THAT(status->GetStatusNameList(), ElementsAre("a", "b", "*"));
  EXPECT_EQ(status->GetStatusData("a"), status->GetStatusData("b"));
  status->SetStatus("c");
  EXPECT_EQ(status->CurStatus(), "*");
  EXPECT_THAT(status->GetNode().Position(), IsAt(-100, -100));
  status->SetStatus("b");
  EXPECT_THAT(status->GetNode().LocalPosition(), IsAt(5, 6));
}

TEST_F(WidgetStatus, ALayoutOfTheWindowLeavesAHiddenNodeAway) {
  auto* status = Parse<MVUIStatusTrans>("<n st_name='a'/>", "<MVUILayout m_align='CenterCenter'/>");
  Node* window = Build("<Node name='w' size='100 100'><MVUILayout/></Node>");
  Node& node = status->GetNode();
  node.SetParent(window);
  status->SetStatus("b");
  MVUILayout::UpdateView(window);
  EXPECT_THAT(node.Position(), IsAt(-100, -100));
  // The layout centres the node, hence (0, 0) and not the place 5 6 of the template.
  status->SetStatus("a");
  MVUILayout::UpdateView(window);
  EXPECT_THAT(node.LocalPosition(), IsAt(0, 0));
}

TEST_F(WidgetStatus, OnlyWhatSomeStatusNamesIsWritten) {
  // The size of the outer element is not applied, because the <st> doesn't name one; the node
  // keeps 9 by 9 from its template.
  auto* status = Parse<MVUIStatusTrans>("<n st_name='' sz='50,60'><st active='f'/></n>");
  Node& node = status->GetNode();
  status->SetStatus("!");
  status->SetStatus("unknown");
  EXPECT_FALSE(node.IsActive());
  status->SetStatus("");
  EXPECT_TRUE(node.IsActive());
  EXPECT_THAT(SizeOf(&node), IsAt(9, 9));

  auto* image = Parse<MVUIStatusImg>(
      "<n st_name='on' sz='1,2' sp='lit'><st n='off' sz='30,40' sp='dim'/><st n='same'/></n>", "<Image/><MVIcon/>");
  image->SetStatus("off");
  EXPECT_THAT(SizeOf(&image->GetNode()), IsAt(30, 40));
  EXPECT_EQ(image->GetNode().Get<MVIcon>()->IconName(), "dim");
  // "same" gives no picture itself and takes "lit" from the outer element, so nothing of "off"
  // remains.
  image->SetStatus("same");
  EXPECT_EQ(image->GetNode().Get<MVIcon>()->IconName(), "lit");
}

TEST_F(WidgetStatus, BrokenDescriptionsThrow) {
  // The first has an <st> but no size at all, the second a width in percent, the third an <st>
  // without a name after a named one.
  const std::pair<const char*, const char*> cases[] = {
      {"<n><st n='a'/></n>", "status的大小只能为固定大小"},
      {"<n st_name='_' sz='1,1'><st sz='100p,5'/></n>", "status的大小只能为固定大小"},
      {"<n st_name='_' sz='1,1'><st n='a'/><st/></n>", "status名不能为空：<st>"}};
  for (const auto& [description, message] : cases) {
    // Not every compiler lets a lambda capture a structured binding, so it captures a plain
    // variable.
    const char* text = description;
    EXPECT_THAT([&] { Parse<MVUIStatusTrans>(text); }, testing::ThrowsMessage<Engine::FormatError>(message));
  }
}

TEST_F(WidgetStatus, ALabelSwitchesItsStyleAndItsTextId) {
  GameWorld::UseResourcesOfGame();
  auto* status = Parse<MVUIStatusText>(
      "<n st_name='a,b' sz='1,1' st='title'><st n='c,d' st='button' txt='never'/><st n='gone' show='f'/></n>",
      "<Text/>");
  Node& node = status->GetNode();
  const auto* label = node.Get<Engine::Text>();
  status->SetStatus("b");
  // "a" and "b" are names of one status, whose main name is the first in the list.
  EXPECT_EQ(status->GetCurStatusMainName(), "a");
  EXPECT_EQ(label->FontSize(), 30);
  EXPECT_TRUE(Widgets::FindEffect<Engine::Outline>(node)->IsEnabled());
  status->SetStatus("d");
  EXPECT_EQ(label->FontSize(), 22);
  // The outline of "title" stays on the node under "button" and is only switched off.
  EXPECT_FALSE(Widgets::FindEffect<Engine::Outline>(node)->IsEnabled());
  EXPECT_THAT(Widgets::FindEffect<Engine::Shadow>(node)->Distance(), IsAt(1, -1));
  EXPECT_EQ(node.Get<Engine::Text>()->GetText(), "");

  Texts names;
  status->GetStatusNameList4DocId(names);
  // A status with several names is listed under its main name and under the whole list; "gone" is
  // left out.
  EXPECT_THAT(names, ElementsAre("a", "a,b", "c", "c,d"));
  MVDynDoc::doc_label() = {{1, "one"}, {2, "two"}};
  MVDynDoc::AddTo(node, 1, true);
  status->SetTextId("a", 1);
  status->SetTextId("c", 2);
  status->SetStatus("d");
  EXPECT_EQ(node.Get<Engine::Text>()->GetText(), "two");
  status->SetStatus("gone");
  EXPECT_EQ(status->GetCurStatusMainName(), std::nullopt);
}

TEST_F(WidgetStatus, AGroupLeavesNestedGroupsTheirOwnMembers) {
  // The status beside the inner group still belongs to the outer one, while "b" below it doesn't.
  // The inactive "a" is collected too.
  Node* item = Build(
      R"(<Node name='item'><MVUIStatusGroup/><MVUIStatusTrans/><Node name='a' active='false'><MVUIStatusImg/></Node>
    <Node name='inner'><MVUIStatusGroup/><MVUIStatusTrans/><Node name='b'><MVUIStatusText/></Node></Node></Node>)");
  auto* group = item->Get<MVUIStatusGroup>();
  group->AddDirectChildStatus();
  Texts members;
  for (const MVUIStatus* member : group->statusList) members.push_back(member->GetNode().Name());
  EXPECT_THAT(members, ElementsAre("item", "a", "inner"));
}

}  // namespace
