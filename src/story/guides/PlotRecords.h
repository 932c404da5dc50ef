#pragma once

#include <cstdint>
#include <memory>
#include <string>
#include <vector>

#include "engine/values/Vectors.h"
#include "story/guides/Plot.h"

// What the steps tell the scripts. The integers are members of the enumerations in Vocabularies.h. An `Enable...`
// reader says whether the field of that name matters, given the others.
namespace BTGuide {

// A test of the game's state. The scripts evaluate it, and apply Reverse themselves.
struct Plot::Condition {
  int32_t Type = 0;  // ConditionType
  // What the condition is about, and the number that it needs, as texts.
  std::string ID, Num;
  // The condition must not hold.
  bool Reverse = false;

  bool EnableID() const { return Type != 0; }
  bool EnableNum() const { return Type != 0; }

  static void Describe(Engine::TypeInfo<Condition>& type);
};

// A name with its value.
struct Plot::KeyValuePair {
  std::string Key, Value;

  static void Describe(Engine::TypeInfo<KeyValuePair>& type);
};

// What to highlight, and how. The target is in a window, and is named either by a node or by a function that finds it.
struct Plot::Focus {
  // How the rest of the screen is darkened, how the control is framed, and which tap counts.
  int32_t MaskType = 1, FocusType = 2, ClickType = 1;
  // How far the frame lies from the control's middle, and how much larger it is.
  Engine::Vector2 SizeCenter, SizeExtend;
  // How much larger the ripples are than the control.
  float EffectExtend = 0;

  // The window, and the control's name in it.
  std::string ViewName, NodeName;
  std::vector<std::string> Paths;  // nodes above the target that make NodeName unique
  // A function of the window that finds the control, when it has no name of its own.
  std::string FuncName;
  // What that function gets.
  std::vector<KeyValuePair> FuncParams;
  // Which touches the control takes meanwhile.
  bool CanClick = true, CanPress = true, CanDrag = false;

  // An arrow points at the control.
  bool ShowArrow = false;
  bool ArrowTrackAnim = false;  // the arrow first travels from the screen's centre to the target
  // The seconds that the arrow travels.
  float ArrowTrackAnimDuration = 0.8f;
  int32_t ArrowDirection = 0;  // ArrowTowardsType
  // How far the arrow lies from the control, and its size.
  Engine::Vector2 ArrowOffset, SizeArrow;

  // A text is shown beside the control.
  bool ShowHint = false;
  int32_t HintLocation = 0;  // HintPositionType
  // How far the text lies from its usual place.
  Engine::Vector2 HintOffset;
  // The id of the text.
  std::string HintDocId;
  std::string GetDocParamFun;  // the window's function that gives the hint's parameters
  // What the function that gives the hint's parameters gets.
  std::vector<KeyValuePair> DocFuncParams;

  bool EnableEffectExtend() const { return FocusType == 2; }
  bool EnableNodeName() const { return !ViewName.empty() && FuncName.empty(); }
  bool EnablePaths() const { return EnableNodeName() && !NodeName.empty(); }
  bool EnableFuncName() const { return !ViewName.empty() && NodeName.empty(); }
  bool EnableFuncParams() const { return EnableFuncName() && !FuncName.empty(); }
  bool EnableArrowTrackDuration() const { return HasArrow() && ArrowTrackAnim; }
  bool EnableGetDocParamFun() const { return !ViewName.empty() && ShowHint; }
  bool EnableDocFuncParams() const { return EnableGetDocParamFun() && !GetDocParamFun.empty(); }
  // Scripts know each of these under the names of several `Enable...` readers.

  // Whether the field of that name counts: there is a control to point at.
  bool HasTarget() const { return EnablePaths() || EnableFuncParams(); }
  // Whether the field of that name counts: an arrow points at the control.
  bool HasArrow() const { return HasTarget() && ShowArrow; }
  // Whether the field of that name counts: a text is shown beside the control.
  bool HasHint() const { return HasTarget() && ShowHint; }

  static void Describe(Engine::TypeInfo<Focus>& type);
};

// Who says what, and how he stands there.
struct Plot::Dialog {
  int32_t RoleStyle = 0;  // DialogCharacterStyle
  // The character.
  std::string RoleId;
  int32_t RoleShowRhythm = 2, RoleHideRhythm = 2;  // ModelShowRhythm, ModelHideRhythm
  // How the character is turned, in degrees.
  Engine::Vector3 RoleRotation;
  // The character is mirrored.
  bool ShowMirror = false;
  std::vector<std::string> Descriptions = {""};  // text ids, shown in order
  int32_t ButtonStatus = 1;                      // DialogButtonStatus
  float CircleWaitTime = -1;                     // below 0 no waiting circle is shown
  float EffectExtend = 1;                        // the circle's size
  // The screen behind is black.
  bool IsBlackBackground = false;

  bool EnableRoleId() const { return RoleStyle != 0; }
  bool HasRole() const { return EnableRoleId() && !RoleId.empty(); }  // somebody is seen, and has an id
  bool EnableButtonStatus() const { return !Descriptions.empty(); }
  bool EnableCircleWaitTime() const { return EnableButtonStatus() && (ButtonStatus == 2 || ButtonStatus == 5); }
  bool EnableEffectExtend() const { return CircleWaitTime >= 0; }

  static void Describe(Engine::TypeInfo<Dialog>& type);
};

// The two parts of a message's key.
struct Plot::MessageHead {
  // The part before the colon and the one behind it.
  std::string Key1, Key2;

  static void Describe(Engine::TypeInfo<MessageHead>& type);
};

// What goes with a message.
struct Plot::MessageBody {
  // The parameters by their names.
  std::vector<KeyValuePair> Params;

  static void Describe(Engine::TypeInfo<MessageBody>& type);
};

// A message for the scripts or the program.
struct Plot::Message {
  // Whether it goes to the scripts, and not only to the program.
  bool IsLua = true;
  // The message's key.
  std::shared_ptr<MessageHead> Head = std::make_shared<MessageHead>();
  // The message's parameters.
  std::shared_ptr<MessageBody> Body = std::make_shared<MessageBody>();

  static void Describe(Engine::TypeInfo<Message>& type);
};

}  // namespace BTGuide
