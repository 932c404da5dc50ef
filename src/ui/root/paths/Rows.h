#pragma once

#include <algorithm>
#include <cstdint>
#include <functional>
#include <string_view>
#include <type_traits>
#include <utility>

#include "engine/scene/Node.h"

// The frame of the two facades. MVUINew is the one that scripts call: it passes over missing nodes in silence. MVUI is
// the one for components in C++: it reports them. Most of its rows have no caller yet and wait for the game's own
// components. Both are namespaces, cut by theme over many headers.
//
// The work of an operation is a plain function, or a method, whose first parameter is what it works on: the Node, its
// NodeRectangle or one of its components. It resolves nothing and reports nothing. A row makes an operation of it:
//
//   namespace MVUINew {
//   inline constexpr At<&Engine::Image::SetFillAmount> SetTextureFillAmount;
//   }
//   namespace MVUI {
//   inline constexpr At<UiRoot::Resize, "SetSize trans null", "SetSize sprite null"> SetSize;
//   }
//   MVUINew::SetTextureFillAmount(0.5f, window, "top/bar");
//
//   kind       is called with                 works on
//   At         (values..., root, path = {})   the node at that path, or its component
//   On         (node, values...)              the node, or its component
//   From       (root, path, values...)        like At
//   AtFirst    like At                        the first active component on or below the node
//   OnFirst    like On                        the same
//
// Without the node or the component a row does nothing and gives false, 0, null or an empty value. Its two optional
// messages are for these two cases; in them "{path}" stands for the path and "{name}" for the node's name. A method
// that a class inherits makes the row look for the base class. What fits no kind is an ordinary function, built on
// Locate.

namespace MVUINew {

// The node at a path of child names below the root, such as "top/bar", active or not; the root itself for an empty path
// and nil when there is none.
inline Engine::Node* GetTrans(Engine::Node* root, std::string_view path = {}) {
  return root && !root->IsDestroyed() ? root->Find(path) : nullptr;
}
// Only keeps the number, which nothing reads: errors are raised or logged as before.
void SetErrorLevel(int32_t level);

}  // namespace MVUINew

namespace MVUI {

// What the program's own components do about a missing node: log it, or raise an error. Scripts can't change that,
// since MVUINew.SetErrorLevel only keeps its number.
enum class MVUIErrorLevel : int32_t { Error, Exception };
enum class DungeonSelectStatus : int32_t { None, ConstantOn, Flash };  // only scripts use it

inline constexpr Engine::Colour SelectColor = {1, 206 / 255.0f, 35 / 255.0f, 1};
inline constexpr Engine::Colour EndColor = {1, 1, 1, 0};

// Reports a missing root; a path that finds nothing is left to the caller.
Engine::Node* GetTrans(Engine::Node* root, std::string_view path = {});
void SetErrorLevel(MVUIErrorLevel level);
// Writes to the error log at the level Error, throws Engine::Error at Exception, and does nothing at any other.
void ReportError(std::string_view error);

}  // namespace MVUI

namespace UiRoot {

// How each facade resolves a path and where its messages go. `node` may be null.
struct ScriptManner {
  static Engine::Node* Resolve(Engine::Node* root, std::string_view path) { return MVUINew::GetTrans(root, path); }
  static void Report(std::string_view message, const Engine::Node* node, std::string_view path);
};
struct SystemManner {
  static Engine::Node* Resolve(Engine::Node* root, std::string_view path) { return MVUI::GetTrans(root, path); }
  static void Report(std::string_view message, const Engine::Node* node, std::string_view path);
};

enum class Reach { Own, FirstBelow };

// What a work takes of a node that was resolved, or null after the message that applies. Empty messages are not
// written.
template <class Manner, class Subject, Reach Where = Reach::Own>
Subject* SubjectOf(Engine::Node* node, std::string_view path, std::string_view noNode, std::string_view noSubject) {
  if (!node || node->IsDestroyed()) {
    if (!noNode.empty()) Manner::Report(noNode, nullptr, path);
    return nullptr;
  }
  Subject* subject;
  if constexpr (std::is_same_v<Subject, Engine::Node>) {
    subject = node;
  } else if constexpr (std::is_same_v<Subject, Engine::NodeRectangle>) {
    subject = node->Rect();
  } else {
    subject = Where == Reach::Own ? node->Get<Subject>() : node->GetBelow<Subject>();
  }
  if (!subject && !noSubject.empty()) Manner::Report(noSubject, node, path);
  return subject;
}

// A string literal as a template argument.
template <size_t Size>
struct Message {
  char text[Size];
  constexpr Message(const char (&literal)[Size]) { std::copy_n(literal, Size, text); }
  constexpr operator std::string_view() const { return {text, Size - 1}; }
};

// The signature of a work as that of a function: Result(Subject&, Values...).
template <class Result, class Subject, class... Values>
auto SignatureOf(Result (*)(Subject&, Values...)) -> Result (*)(std::remove_const_t<Subject>&, Values...);
template <class Result, class Subject, class... Values>
auto SignatureOf(Result (Subject::*)(Values...)) -> Result (*)(Subject&, Values...);
template <class Result, class Subject, class... Values>
auto SignatureOf(Result (Subject::*)(Values...) const) -> Result (*)(Subject&, Values...);

template <class Manner, Reach Where, auto Work, Message NoNode, Message NoSubject,
          class Signature = decltype(SignatureOf(Work))>
struct Row;

// The unary plus of each kind gives its plain function, like that of a lambda, so that it can be described for scripts.
template <class Manner, Reach Where, auto Work, Message NoNode, Message NoSubject, class WorkResult, class Subject,
          class... Values>
struct Row<Manner, Where, Work, NoNode, NoSubject, WorkResult (*)(Subject&, Values...)> {
  using Node = Engine::Node;
  using Result = std::remove_cvref_t<WorkResult>;

  static Result Apply(Node* node, std::string_view path, Values... values) {
    Subject* subject = SubjectOf<Manner, Subject, Where>(node, path, NoNode, NoSubject);
    if (!subject) return Result();
    return std::invoke(Work, *subject, std::forward<Values>(values)...);
  }

  struct At {
    static constexpr bool kEndsWithPath = true;
    static Result Run(Values... values, Node* root, std::string_view path) {
      return Apply(Manner::Resolve(root, path), path, std::forward<Values>(values)...);
    }
    Result operator()(Values... values, Node* root, std::string_view path = {}) const {
      return Run(std::forward<Values>(values)..., root, path);
    }
    constexpr auto operator+() const { return &Run; }
  };

  struct On {
    static Result Run(Node* node, Values... values) { return Apply(node, {}, std::forward<Values>(values)...); }
    Result operator()(Node* node, Values... values) const { return Run(node, std::forward<Values>(values)...); }
    constexpr auto operator+() const { return &Run; }
  };

  struct From {
    static Result Run(Node* root, std::string_view path, Values... values) {
      return Apply(Manner::Resolve(root, path), path, std::forward<Values>(values)...);
    }
    Result operator()(Node* root, std::string_view path, Values... values) const {
      return Run(root, path, std::forward<Values>(values)...);
    }
    constexpr auto operator+() const { return &Run; }
  };
};

}  // namespace UiRoot

namespace MVUINew {

// The node at (root, path), or its rectangle or component; null after the message that applies.
template <class Subject = Engine::Node>
Subject* Locate(Engine::Node* root, std::string_view path, std::string_view noNode = {},
                std::string_view noSubject = {}) {
  return UiRoot::SubjectOf<UiRoot::ScriptManner, Subject>(GetTrans(root, path), path, noNode, noSubject);
}

template <auto Work, UiRoot::Message NoNode = "", UiRoot::Message NoSubject = "">
using At = typename UiRoot::Row<UiRoot::ScriptManner, UiRoot::Reach::Own, Work, NoNode, NoSubject>::At;
template <auto Work, UiRoot::Message NoNode = "", UiRoot::Message NoSubject = "">
using On = typename UiRoot::Row<UiRoot::ScriptManner, UiRoot::Reach::Own, Work, NoNode, NoSubject>::On;
template <auto Work, UiRoot::Message NoNode = "", UiRoot::Message NoSubject = "">
using From = typename UiRoot::Row<UiRoot::ScriptManner, UiRoot::Reach::Own, Work, NoNode, NoSubject>::From;
template <auto Work, UiRoot::Message NoNode = "", UiRoot::Message NoSubject = "">
using AtFirst = typename UiRoot::Row<UiRoot::ScriptManner, UiRoot::Reach::FirstBelow, Work, NoNode, NoSubject>::At;
template <auto Work, UiRoot::Message NoNode = "", UiRoot::Message NoSubject = "">
using OnFirst = typename UiRoot::Row<UiRoot::ScriptManner, UiRoot::Reach::FirstBelow, Work, NoNode, NoSubject>::On;

}  // namespace MVUINew

namespace MVUI {

// The node at (root, path), or its rectangle or component; null after the report that applies.
template <class Subject = Engine::Node>
Subject* Locate(Engine::Node* root, std::string_view path, std::string_view noNode = {},
                std::string_view noSubject = {}) {
  return UiRoot::SubjectOf<UiRoot::SystemManner, Subject>(GetTrans(root, path), path, noNode, noSubject);
}
// The same for operations that are given the node itself.
template <class Subject = Engine::Node>
Subject* Require(Engine::Node* node, std::string_view noNode, std::string_view noSubject = {}) {
  return UiRoot::SubjectOf<UiRoot::SystemManner, Subject>(node, {}, noNode, noSubject);
}

template <auto Work, UiRoot::Message NoNode = "", UiRoot::Message NoSubject = "">
using At = typename UiRoot::Row<UiRoot::SystemManner, UiRoot::Reach::Own, Work, NoNode, NoSubject>::At;
template <auto Work, UiRoot::Message NoNode = "", UiRoot::Message NoSubject = "">
using On = typename UiRoot::Row<UiRoot::SystemManner, UiRoot::Reach::Own, Work, NoNode, NoSubject>::On;
template <auto Work, UiRoot::Message NoNode = "", UiRoot::Message NoSubject = "">
using From = typename UiRoot::Row<UiRoot::SystemManner, UiRoot::Reach::Own, Work, NoNode, NoSubject>::From;
template <auto Work, UiRoot::Message NoNode = "", UiRoot::Message NoSubject = "">
using AtFirst = typename UiRoot::Row<UiRoot::SystemManner, UiRoot::Reach::FirstBelow, Work, NoNode, NoSubject>::At;
template <auto Work, UiRoot::Message NoNode = "", UiRoot::Message NoSubject = "">
using OnFirst = typename UiRoot::Row<UiRoot::SystemManner, UiRoot::Reach::FirstBelow, Work, NoNode, NoSubject>::On;

}  // namespace MVUI
