/*
 * Publishes the fields of the status widgets and their data records as type descriptions, and adds
 * the widget classes to a registry. Each Describe names its base first, where it has one, and then
 * only its own members, so what a base describes is not listed again member by member.
 * DescribeWidgetStatus registers the widget classes, while the data records are described here
 * without being added there.
 */
#include "ui/widgets/module.h"

#include "engine/scene/Node.h"
#include "engine/values/Fields.h"
#include "ui/widgets/status/MVUIStatusText.h"

using Engine::DescribeFields;
using Engine::TypeInfo;

void MVUIStatusData::Describe(TypeInfo<MVUIStatusData>& type) {
  DescribeFields<&MVUIStatusData::show, &MVUIStatusData::active, &MVUIStatusData::size>(type);
}

void MVUIStatusDataImg::Describe(TypeInfo<MVUIStatusDataImg>& type) {
  type.Base<MVUIStatusData>().Field<&MVUIStatusDataImg::sprite>("sprite");
}

void MVUIStatusDataText::Describe(TypeInfo<MVUIStatusDataText>& type) {
  using D = MVUIStatusDataText;
  type.Base<MVUIStatusData>();
  DescribeFields<&D::textId, &D::text, &D::fontName, &D::fontSize, &D::color, &D::fontStyle, &D::gradient,
                 &D::gradientColor, &D::shadow, &D::shadowOffset, &D::shadowColor, &D::outline, &D::outlineOffset,
                 &D::outlineColor>(type);
}

void MVUIStatus::Describe(TypeInfo<MVUIStatus>& type) {
  type.Base<Component>();
}

void MVUIStatusGroup::Describe(TypeInfo<MVUIStatusGroup>& type) {
  type.Base<MVUIStatus>().Field<&MVUIStatusGroup::statusList>("statusList");
}

void MVUIStatusTrans::Describe(TypeInfo<MVUIStatusTrans>& type) {
  using S = MVUIStatusTrans;
  // The strings are the described names and differ from the members by the missing m_ prefix, so
  // renaming a member leaves its described name as it is.
  type.Base<MVUIStatus>()
      .Field<&S::m_keyList>("keyList")
      .Field<&S::m_indexList>("indexList")
      .Field<&S::m_statusList>("statusList")
      .Field<&S::m_defaultCase>("defaultCase")
      .Field<&S::m_isMovedAway>("isMovedAway")
      .Field<&S::m_home>("home")
      .Property<&S::CurStatus>("CurStatus");
  DescribeFields<&S::maskShow, &S::maskActive, &S::maskSize>(type);
}

void MVUIStatusImg::Describe(TypeInfo<MVUIStatusImg>& type) {
  // MVUIStatusTrans describes its m_statusList under this same name; at this level "statusList"
  // means m_imageStatuses.
  type.Base<MVUIStatusTrans>()
      .Field<&MVUIStatusImg::m_imageStatuses>("statusList")
      .Field<&MVUIStatusImg::maskSprite>("maskSprite");
}

void MVUIStatusText::Describe(TypeInfo<MVUIStatusText>& type) {
  using S = MVUIStatusText;
  // As in MVUIStatusImg, "statusList" is bound to this class's own list, here m_textStatuses.
  type.Base<MVUIStatusTrans>().Field<&S::m_textStatuses>("statusList");
  DescribeFields<&S::maskTextId, &S::maskText, &S::maskFont, &S::maskFontSize, &S::maskColor, &S::maskFontStyle,
                 &S::maskGradient, &S::maskShadow, &S::maskOutline>(type);
}

void DescribeWidgetStatus(Engine::ClassRegistry& registry) {
  registry.Add<MVUIStatus>();
  registry.Add<MVUIStatusGroup>();
  registry.Add<MVUIStatusTrans>();
  registry.Add<MVUIStatusImg>();
  registry.Add<MVUIStatusText>();
}
