/*
 * Describes the fields and methods of the widgets by name, so that they can be reached through
 * type information. Each Describe function fills in one class: DescribeState and DescribeMembers
 * take plain member pointers, and the chained calls add what a bare pointer cannot express, such
 * as overloads, default arguments and computed properties. The helpers at the top find components
 * by class name for the lookups that UIItem offers. DescribeFightWidgets hands the widget classes
 * to the registry.
 */
#include "engine/animation/Animation.h"
#include "engine/canvas/Canvas.h"
#include "engine/canvas/Image.h"
#include "engine/canvas/Shadow.h"
#include "engine/controls/Button.h"
#include "engine/controls/InputField.h"
#include "engine/render/Material.h"
#include "engine/text/Text.h"
#include "fightgame/view/Describing.h"
#include "fightgame/view/panels/UIBase.h"
#include "fightgame/view/widgets/ItemPicture.h"
#include "fightgame/view/widgets/UIAnimationHelp.h"
#include "fightgame/view/widgets/UIButton.h"
#include "fightgame/view/widgets/UICircleItem.h"
#include "fightgame/view/widgets/UIEventListener.h"
#include "fightgame/view/widgets/UIGray.h"
#include "fightgame/view/widgets/UIItem.h"
#include "fightgame/view/widgets/UIMatAnimation.h"
#include "fightgame/view/widgets/UIStaticResHandler.h"

namespace MavoGame {
namespace {

// A null node gives null, so the lookups in UIItem's description can pass on the result of
// ChildOrWarn without testing it.
Engine::Object* PartByClassName(Engine::Node* node, std::string_view className) {
  return node ? node->GetPart(className) : nullptr;
}

// Adds a component only when there is a node and it lacks one. For a null node, part is null as
// well and is returned as it is.
Engine::Object* EnsurePartByClassName(Engine::Node* node, std::string_view className) {
  Engine::Object* part = PartByClassName(node, className);
  return part || !node ? part : node->Add(className);
}

// The walk starts at the parent, so a component on the node itself is not found. The first hit
// ends it, which makes the nearest ancestor win.
Engine::Object* ParentPartByClassName(Engine::Node* node, std::string_view className) {
  for (Engine::Node* above = node ? node->Parent() : nullptr; above; above = above->Parent()) {
    if (Engine::Object* part = above->GetPart(className)) return part;
  }
  return nullptr;
}

}  // namespace

void UIEventListener::Describe(Engine::TypeInfo<UIEventListener>& type) {
  using T = UIEventListener;
  DescribeState<&T::onClick, &T::onDoubleClick, &T::onHover, &T::onPress, &T::parameter, &T::parameter1, &T::parameter2,
                &T::parameter3>(type);
  // The described Get takes four flags after the node and ignores them. The defaults let a caller
  // leave them out, with the same result.
  DescribeMembers<&T::index, &T::bGuideEvent, &T::nextGuideID, &T::OnGuideClick, &T::SetButton>(type)
      .Method<[](Engine::Node& go, bool, bool, bool, bool) { return Get(go); }>("Get")
      .Defaults(true, true, true, true);
}

void UIButton::Describe(Engine::TypeInfo<UIButton>& type) {
  using T = UIButton;
  DescribeState<&T::m_gray, &T::m_rawColor, &T::m_init, &T::m_imageList, &T::hadChange, &T::selfSize, &T::selfPos,
                &T::parentName, &T::oldPos>(type);
  // Get is overloaded, so Pick names the signature that each entry means; the bare &T::Get would
  // be ambiguous. The three materials are given out as the result of Made() instead of as the
  // members that hold them.
  DescribeMembers<&T::m_image, &T::m_text, &T::m_isIncChild, &T::m_canClickScale, &T::m_canClickBig, &T::selfAnMin,
                  &T::selfAnMax, &T::selfPovit, &T::SetText, &T::SetTextColor, &T::SetTextRawColor, &T::SetActiveNew,
                  &T::SetEnable, &T::SetShader, &T::SetScale, &T::SetScaleBig, &T::RecordingTransPos, &T::RestoreTrans,
                  &T::DestroyCurBtn>(type)
      .Method<Engine::Pick<T*(Engine::Node&)>(&T::Get)>("Get")
      .Method<Engine::Pick<T*(Engine::Node&, bool, bool, bool)>(&T::Get)>("Get")
      .Property<&T::GetNode>("m_obj")
      .ExtensionProperty<[](T& button) { return button.m_matLight.Made(); }>("m_matLight")
      .ExtensionProperty<[](T& button) { return button.m_matDark.Made(); }>("m_matDark")
      .ExtensionProperty<[](T& button) { return button.m_matGray.Made(); }>("m_matGray");
}

void UIGray::Describe(Engine::TypeInfo<UIGray>& type) {
  using T = UIGray;
  DescribeState<&T::m_gray, &T::m_init, &T::m_childList>(type);
  DescribeMembers<&T::m_image, &T::m_rawimage, &T::m_text, &T::Get, &T::SetGray, &T::SetGrayButActive, &T::SetShader,
                  &T::DestroyCurBtn>(type)
      .Extension<[](T&, Engine::Node& parent, std::optional<Graphics> list) {
        // Without a list the collecting starts from an empty one. GetAllChild works on this local
        // list and the lambda returns it, so callers should use the returned list and not rely on
        // the one they passed in.
        Graphics all = list.value_or(Graphics());
        GetAllChild(parent, all);
        return all;
      }>("GetAllChild")
      .Defaults(nullptr)
      .Property<&T::GetNode>("m_obj")
      .ExtensionProperty<[](T& gray) { return gray.m_matGray.Made(); }>("m_matGray");
}

void UICircleItem::Describe(Engine::TypeInfo<UICircleItem>& type) {
  using T = UICircleItem;
  DescribeState<&T::m_go, &T::m_button, &T::m_canvas, &T::m_onClickItem, &T::CurNormalizedValue, &T::m_layoutIndex,
                &T::m_circleID>(type);
  // Three fields go by a second name here: m_go is also m_trans, m_layoutIndex is also LayoutIndex
  // and m_circleID is also CircleID. Both names lead to the same field, so renaming or retyping
  // one affects both.
  DescribeMembers<&T::m_rad, &T::m_maxLayoutIndex, &T::m_maxCicleID, &T::Init, &T::OnReset, &T::UpdateActiveSelf,
                  &T::SetActiveNew, &T::OnChangeLayoutIndex, &T::OnBtnClicked>(type)
      .State<&T::m_go>("m_trans")
      .State<&T::m_layoutIndex>("LayoutIndex")
      .State<&T::m_circleID>("CircleID")
      .Property<&T::SortOrder, &T::SetSortOrder>("SortOrder");
}

void UIAnimationHelp::Describe(Engine::TypeInfo<UIAnimationHelp>& type) {
  using T = UIAnimationHelp;
  DescribeState<&T::m_animationHelpEnd, &T::m_param, &T::anima, &T::m_txt, &T::m_outLine, &T::m_shadow,
                &T::m_outLineColor, &T::m_bPlay, &T::m_curTime, &T::m_maxTime>(type);
  DescribeMembers<&T::m_animaList, &T::Get, &T::Init, &T::Play>(type);
}

void UIMatAnimation::Describe(Engine::TypeInfo<UIMatAnimation>& type) {
  using T = UIMatAnimation;
  DescribeState<&T::m_rawImage>(type);
  // The material is read through Made() and not Make(), so looking at the property creates
  // nothing; it is null until SetAnimTexture has made the material.
  DescribeMembers<&T::Get, &T::GetImage, &T::SetAnimTexture, &T::EnableAnim>(type)
      .ExtensionProperty<[](T& animation) { return animation.m_mat.Made(); }>("m_mat");
}

void UIStaticResHandler::StaFontData::Describe(Engine::TypeInfo<StaFontData>& type) {
  // The empty constructor lets an entry be made first and filled afterwards. It needs both a name
  // and at least one text, or ReplaceAllSameFonts drops it.
  DescribeMembers<&StaFontData::fontName, &StaFontData::textList>(type).Constructor<>();
}

void UIStaticResHandler::Describe(Engine::TypeInfo<UIStaticResHandler>& type) {
  using T = UIStaticResHandler;
  // The instance can be reached as the field _inst and as the property Inst, and both give the
  // reference that OnCreated sets.
  DescribeMembers<&T::_inst, &T::m_staticFontList, &T::EditorCollectAllFonts, &T::ReplaceAllSameFonts>(type)
      .Property<&T::Inst>("Inst");
}

void ItemPicture::Describe(Engine::TypeInfo<ItemPicture>& type) {
  // Calls Field directly because the name differs from the C++ one, which DescribeMembers would
  // have used.
  type.Field<&ItemPicture::m_resId>("resId").Hidden();
}

void UIItem::Describe(Engine::TypeInfo<UIItem>& type) {
  using T = UIItem;
  using Engine::Colour, Engine::Image, Engine::Pick;
  using Text = std::string_view;
  // Methods with a single signature are listed here, and overloaded ones follow with one Pick for
  // each signature. Defaults(0) belongs to the last member listed, GetHierarchyPath, so a new
  // member has to go before it. For the same reason each SetRawImage overload is followed by a
  // default of its own for its UIBase argument.
  DescribeMembers<&T::m_choice, &T::SetRichText, &T::SetInput, &T::SetTxtLength, &T::SetStarLevel, &T::GetText,
                  &T::InterceptString, &T::SetUIMatAnimation, &T::SetCD, &T::SetSliderValue, &T::SetImageEffect,
                  &T::SetMark, &T::SetActiveNew, &T::SetItemUnlocking, &T::SetItemUnlocked, &T::SetItemLock,
                  &T::SetRedPoint, &T::SetItemMask, &T::SetStarNum, &T::ShowArrow, &T::SetChoice, &T::GetChoice,
                  &T::SetGray, &T::SetOrder, &T::SetSiblingIndex, &T::GetChild, &T::GetList, &T::GetChildObj,
                  &T::GetIndex, &T::IsInt, &T::GetParentUI, &T::GetItem, &T::GetOrInstantChild, &T::InitList,
                  &T::ClearList, &T::DestoryList, &T::SetItemAlign, &T::GetHierarchyPath>(type)
      .Defaults(0)
      .Method<Pick<Node*(Node*, Path, Text)>(&T::SetText)>("SetText")
      .Method<Pick<Node*(Node*, Text)>(&T::SetText)>("SetText")
      .Method<Pick<void(Engine::Text*, Text)>(&T::SetText)>("SetText")
      .Method<Pick<void(Node*, Path, Text, Colour)>(&T::SetTxtColor)>("SetTxtColor")
      .Method<Pick<void(Node*, Path, Colour)>(&T::SetTxtColor)>("SetTxtColor")
      .Method<Pick<Node*(Node*, Path, int32_t)>(&T::SetImage)>("SetImage")
      .Method<Pick<Node*(Node*, Path, Text)>(&T::SetImage)>("SetImage")
      .Method<Pick<Node*(Node*, int32_t)>(&T::SetImage)>("SetImage")
      .Method<Pick<void(Image*, int32_t)>(&T::SetImage)>("SetImage")
      .Method<Pick<void(Image*, Text)>(&T::SetImage)>("SetImage")
      .Method<Pick<void(Node*, int32_t, UIBase*)>(&T::SetRawImage)>("SetRawImage")
      .Defaults(nullptr)
      .Method<Pick<void(Node*, Path, int32_t, UIBase*)>(&T::SetRawImage)>("SetRawImage")
      .Defaults(nullptr)
      .Method<Pick<void(Node*)>(&T::SetItemChoice)>("SetItemChoice")
      .Method<Pick<void(Node*, bool)>(&T::SetItemChoice)>("SetItemChoice")
      .Method<Pick<void(bool, Node*)>(&T::SetItemIsGray)>("SetItemIsGray")
      .Method<Pick<void(Node*, Path, bool)>(&T::SetItemIsGray)>("SetItemIsGray")
      .Method<Pick<Node*(Node*, int32_t)>(&T::GetBtn)>("GetBtn")
      .Method<Pick<Node*(Node*, Path)>(&T::GetBtn)>("GetBtn")
      .Method<Pick<Node*(Node*, Node*, int32_t)>(&T::CreateItem)>("CreateItem")
      .Method<Pick<Node*(Node*, Node*, Text)>(&T::CreateItem)>("CreateItem");

  // The component of that class on a child; nil when it has none.
  type.Method<[](Node* trans, Path child, Text className) {
        // Does the same lookup as the GetComponent overload that takes a child, but passes a
        // different warning to ChildOrWarn.
        return PartByClassName(ChildOrWarn(trans, child, kChildCompWarning), className);
      }>("GetChildComp")
      // The component of that class on a node; nil when it has none.
      .Method<[](Node* trans, Text className) {
        // Shares its name with the next entry; the two differ in the number of arguments, as this
        // one takes no child path.
        return PartByClassName(ChildOrWarn(trans, "", kComponentWarning), className);
      }>("GetComponent")
      // The component of that class on a child.
      .Method<[](Node* trans, Path child, Text className) {
        return PartByClassName(ChildOrWarn(trans, child, kComponentWarning), className);
      }>("GetComponent")
      // The component of that class on a node, which gets one when it has none.
      .Method<[](Node* trans, Text className) {
        // Asking again for the same class returns the component added the first time, because
        // EnsurePartByClassName looks before it adds.
        return EnsurePartByClassName(ChildOrWarn(trans, "", kCreateCompWarning), className);
      }>("GetOrCreateComp")
      // The component of that class on a child, which gets one when it has none.
      .Method<[](Node* trans, Path child, Text className) {
        return EnsurePartByClassName(ChildOrWarn(trans, child, kCreateCompWarning), className);
      }>("GetOrCreateComp")
      // The nearest component of that class above a node; nil when there is none.
      .Method<&ParentPartByClassName>("GetParentComp");
}

// The widgets described above reach the registry through this list, so a new one needs both a
// Describe function and a place here.
void DescribeFightWidgets(Engine::ClassRegistry& registry) {
  RegisterAll<UIEventListener, UIButton, UIGray, UICircleItem, UIAnimationHelp, UIMatAnimation, UIStaticResHandler,
              ItemPicture, UIItem>(registry);
}

}  // namespace MavoGame
