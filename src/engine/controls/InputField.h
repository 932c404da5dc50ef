#pragma once

#include <cstdint>
#include <string>
#include <string_view>

#include "engine/controls/Control.h"
#include "engine/controls/ControlEvent.h"
#include "engine/pointer/KeystrokeHandler.h"
#include "engine/pointer/PointerHandlers.h"
#include "engine/text/EditedText.h"
#include "engine/text/ShownPart.h"
#include "engine/text/Text.h"

namespace Engine {

// A text that the player types. A tap gives it the keyboard focus, and so does Activate; editing ends with the return
// key, unless that breaks the line, or when something else is selected.
//
// Its label shows what was typed, as much of it as fits around the caret, with tags as ordinary text. A listener of the
// label's change may set another text. Positions count UTF-16 units.
class InputField : public Control,
                   public PointerDownHandler,
                   public PointerClickHandler,
                   public SelectHandler,
                   public DeselectHandler,
                   public SubmitHandler,
                   public CancelHandler,
                   public KeystrokeHandler,
                   public AnyKindHandler {
 public:
  static void Describe(TypeInfo<InputField>& type);

  const std::u16string& Units() const { return m_text; }
  std::string GetText() const;
  void SetText(std::string_view text);
  // Writes a text without telling `changed`.
  void SetTextSilently(std::string_view text);
  // The text has changed.
  ControlEvent<std::string> changed;
  // Editing has ended.
  ControlEvent<std::string> ended;

  // What players may type: any text, whole numbers, names, a password and so on.
  InputContent Content() const { return m_content; }
  void SetContent(InputContent content);
  // What players may type when `content` is Custom.
  const InputRules& CustomRules() const { return m_customRules; }
  void SetCustomRules(const InputRules& rules);
  InputLines Lines() const { return m_lines; }
  void SetLines(InputLines lines);
  // The most characters, where an emoji counts as two; 0 is no limit.
  int32_t Limit() const { return m_limit; }
  void SetLimit(int32_t limit);

  bool isReadOnly = false;  // the player can only select and copy
  // All of the text is selected when the field gets the keyboard.
  bool selectsAllOnFocus = true;
  bool activatesOnSelection = true;  // otherwise only a full click activates it
  bool hidesNativeLine = false;      // only kept: there is no line above the keyboard that it could hide

  // The text that shows what was typed.
  Text* Label() const { return m_label; }
  void SetLabel(Text* label);
  Graphic* Placeholder() const { return m_placeholder; }  // shown while the text is empty
  void SetPlaceholder(Graphic* placeholder);

  // Takes the keyboard focus in the next late frame hook, or before, when something is typed. It has to be interactable
  // now and still be so then. The caret goes to the end, or all is selected, unless Select has put it somewhere in the
  // meantime.
  void Activate();
  // Ends the editing, and raises `ended`.
  void Deactivate();
  // The player is typing into this field.
  bool IsFocused() const { return m_isFocused; }
  // The field that has the keyboard focus, or null.
  static InputField* Focused();

  // The selection lies between the caret and the anchor; the caret is the end that moves.
  int32_t Caret() const { return m_edited.Caret(); }
  // Where the selection begins; `caret` is the end that moves. Positions count from 0.
  int32_t Anchor() const { return m_edited.Anchor(); }
  // Selects the text between two positions, from 0; the same twice only puts the caret there.
  void Select(int32_t anchor, int32_t caret);
  int32_t FirstShown() const { return m_shown.first; }
  // Where a click at a point of the label's space puts the caret in the shown text.
  int32_t ShownUnitAt(Vector2 point) const;

  // Keyboard input. The keys of the system's keyboard arrive as keystrokes.
  void Type(std::string_view text);
  void Press(Key key, bool selects = false);
  // Ends the editing as the return key does.
  void Submit() { Deactivate(); }
  // Ends the editing as the escape key does.
  void Cancel() { Deactivate(); }

  void OnPointerDown(PointerEvent& event) override;
  void OnPointerClick(PointerEvent& event) override;
  void OnSelect() override;
  void OnDeselect() override { Deactivate(); }
  void OnSubmit() override;
  void OnCancel() override { Cancel(); }
  void OnKeystroke(const Keystroke& keystroke) override;
  // Drags select text only while the field has the focus; otherwise they go to the list around it.
  bool Handles(PointerKind kind) const override;
  void OnPointerEvent(PointerKind kind, PointerEvent& event) override;

  void OnEnabled() override;
  void OnDisabled() override;
  void OnLateFrame() override;
  void OnRectangleChanged() override;

 protected:
  // When the field gets the focus and nobody has chosen a place for the caret.
  virtual void PlaceCaret();

 private:
  EditedText& Editing();  // with the text and the rules as they are now
  void Write(std::string_view text, bool tells);
  void TakeFocus();
  void Follow(bool tells);
  void Show();
  const TextGenerator& LayOutAll(std::u16string_view text);
  void MoveByLines(int32_t lines, bool selects);
  int32_t UnitUnder(const PointerEvent& event) const;

  std::u16string m_text;  // what was typed, or written by code
  EditedText m_edited;
  InputContent m_content = InputContent::Standard;
  InputRules m_customRules;
  InputLines m_lines = InputLines::Single;
  int32_t m_limit = 0;
  Ref<Text> m_label;
  Ref<Graphic> m_placeholder;

  bool m_waitsForFocus = false, m_isFocused = false;
  bool m_isCaretChosen = false;
  ShownPart m_shown;
  TextGenerator m_layout;  // of the whole text
};

}  // namespace Engine
