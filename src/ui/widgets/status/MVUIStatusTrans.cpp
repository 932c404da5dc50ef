/*
 * Reads the statuses of a node from XML into records and switches the node between them.
 * ParseStatus makes the default record first and then one copy of it for each st element, and
 * AddNames ties names to record indexes. SetStatus finds the record by name and hands it to Apply,
 * which writes the masked properties. Subclasses keep their own record type behind Record and
 * GetNewStatus; their ParseRecord and Apply call the base version first and then handle what they
 * add.
 */
#include "ui/widgets/status/MVUIStatusTrans.h"

#include <algorithm>
#include <utility>

#include "base/runtime/GameMistakes.h"
#include "engine/scene/Node.h"
#include "engine/values/Error.h"
#include "engine/values/Text.h"
#include "ui/widgets/IMoveActive.h"
#include "ui/widgets/XmlUtil.h"
#include "ui/widgets/layout/MVUILayout.h"
#include "ui/widgets/layout/MVUIUtils.h"
#include "ui/widgets/pictures/SetImg.h"

using Xml2UPrefab::XmlUtil;

void MVUIStatusTrans::ParseStatus(pugi::xml_node defaultStatusXml, std::span<const pugi::xml_node> statusXml) {
  const int32_t baseline = GetNewStatus(-1);
  ParseRecord(*Record(baseline), defaultStatusXml, nullptr);
  const std::string ownNames = XmlUtil::ReadString(defaultStatusXml, "st_name", "");
  AddNames(ownNames.empty() ? STATUS_DEFAULT : ownNames, baseline, true);

  for (const pugi::xml_node element : statusXml) {
    const std::string names = XmlUtil::ReadString(element, "n", "");
    if (names.empty() && statusXml.size() > 1) throw Engine::FormatError("status名不能为空：<st>");
    // Append first, then fetch both pointers: growing the vector may move its elements, so a
    // pointer to the default record mustn't be kept across GetNewStatus.
    const int32_t record = GetNewStatus(baseline);
    ParseRecord(*Record(record), element, Record(baseline));
    AddNames(names.empty() ? STATUS_UNSELECT : names, record, false);
  }
  if (statusXml.empty()) {
    // The fallback has no name in m_keyList and is reached only through m_defaultCase. With st
    // elements no fallback is made here.
    m_defaultCase = GetNewStatus(baseline);
    Record(m_defaultCase)->show = false;
    maskShow = true;
  }
}

void MVUIStatusTrans::AddNames(std::string_view names, int32_t record, bool isDefault) {
  for (const std::string_view padded : Engine::Split(names, ",")) {
    const std::string name(Engine::Trim(padded));
    // The first use of a name wins; a repeated one is logged and skipped. Both lists grow
    // together, as the same position in them belongs to one name.
    if (RecordIndexOf(name) >= 0) {
      LogMistake("MVUIStatusTrans error: duplicate status" + (isDefault ? "" : ": " + name) + " (status重复)");
      continue;
    }
    m_keyList.push_back(name);
    m_indexList.push_back(record);
  }
}

void MVUIStatusTrans::ParseRecord(MVUIStatusData& status, pugi::xml_node node, const MVUIStatusData* defaultStatus) {
  // The present value is the fallback, so an st element inherits what it doesn't mention from the
  // default.
  status.show = XmlUtil::ReadBool(node, "show", status.show);
  status.active = XmlUtil::ReadBool(node, "active", status.active);
  const XmlUtil::TransSize size = XmlUtil::ReadTransSize(node, "sz");
  const bool hasSize = XmlUtil::HasAttr(node, "sz");
  if (hasSize || !defaultStatus) status.size = size.size;
  if (!defaultStatus) return;

  constexpr auto kFixed = Xml2UPrefab::MVUISizeType::Constant;
  // An own size must be constant in both directions; an inherited one must not be negative.
  // Without "sz", a default of 100,40 passes and one with width -1 throws.
  const bool isFixed =
      hasSize ? size.widthType == kFixed && size.heightType == kFixed : status.size.x >= 0 && status.size.y >= 0;
  if (!isFixed) throw Engine::FormatError("status的大小只能为固定大小");
  maskShow |= XmlUtil::HasAttr(node, "show");
  maskActive |= XmlUtil::HasAttr(node, "active");
  maskSize |= hasSize;
}

int32_t MVUIStatusTrans::RecordIndexOf(std::string_view status) const {
  for (size_t i = std::min(m_keyList.size(), m_indexList.size()); i-- > 0;) {
    if (m_keyList[i] == status) return m_indexList[i];
  }
  return -1;
}

// Points into the record list, so don't hold it while records are added.
MVUIStatusData* MVUIStatusTrans::GetStatusData(std::string_view status) {
  MVUIStatusData* named = Record(RecordIndexOf(status));
  return named || status != STATUS_OTHER ? named : Record(m_defaultCase);
}

std::vector<std::string> MVUIStatusTrans::GetStatusNameList() const {
  std::vector<std::string> names = m_keyList;
  if (m_defaultCase >= 0) names.emplace_back(STATUS_OTHER);
  return names;
}

void MVUIStatusTrans::SetStatus(std::string_view status) {
  if (status.empty()) status = STATUS_DEFAULT;
  const MVUIStatusData* named = Record(RecordIndexOf(status));
  const MVUIStatusData* record = named ? named : Record(m_defaultCase);
  if (!record) return;
  // Under the fallback the name becomes "*", not the unknown name that was asked for.
  m_curStatus = named ? status : STATUS_OTHER;
  Apply(*record);
}

void MVUIStatusTrans::Apply(const MVUIStatusData& status) {
  Engine::Node& node = GetNode();
  if (maskShow) {
    // Taken once, at the first switch. A copy of a hidden node already stands off the screen, so
    // its position comes from m_home, which was stored when the original was hidden at, say, (10,
    // 20).
    if (!m_originLocalPos) m_originLocalPos = m_isMovedAway ? m_home : node.LocalPosition();
    const bool wasMovedAway = std::exchange(m_isMovedAway, !status.show);
    m_home = m_isMovedAway ? *m_originLocalPos : Engine::Vector3();
    Widgets::ShowByMoving(node, status.show, *m_originLocalPos);
    // Or the window's next layout would bring it back.
    auto* layout = node.Get<MVUILayout>();
    // Untouched when the node was visible and stays so, which leaves an ignoreSelf set elsewhere
    // alone.
    if (layout && (wasMovedAway || m_isMovedAway)) layout->ignoreSelf = m_isMovedAway;
  }
  if (maskActive) node.SetActive(status.active);
  if (maskSize && status.IsSeen()) MVUIUtils::SetSize(&node, status.size);
}

void MVUIStatusImg::ParseRecord(MVUIStatusData& status, pugi::xml_node node, const MVUIStatusData* defaultStatus) {
  MVUIStatusTrans::ParseRecord(status, node, defaultStatus);
  if (const std::optional<std::string> sprite = XmlUtil::ReadString(node, "sp")) {
    static_cast<MVUIStatusDataImg&>(status).sprite = *sprite;
    // Only an st element sets the mask; from then on the default status writes its sprite too.
    maskSprite |= defaultStatus != nullptr;
  }
}

void MVUIStatusImg::Apply(const MVUIStatusData& status) {
  MVUIStatusTrans::Apply(status);
  if (maskSprite && status.IsSeen()) Widgets::SetImg(GetNode(), static_cast<const MVUIStatusDataImg&>(status).sprite);
}
