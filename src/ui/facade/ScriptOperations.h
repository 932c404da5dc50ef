#pragma once

#include <string_view>
#include <type_traits>
#include <utility>

#include "engine/values/Flag.h"
#include "engine/values/TypeInfo.h"

namespace UiFacade {

// What scripts do with the nodes of the UI. Most operations take their values, then a root and a path of child names
// below it ("top/bar"), which may be left out for the root itself. Without that node, or the component that they work
// on, they change nothing and give false, 0, "", an empty value or nil. Flags may be booleans or numbers.
struct ScriptTable {  // in C++ the namespace MVUINew, which cannot be described
  static void Describe(Engine::TypeInfo<ScriptTable>& type);
};

// Scripts give the facade's flags as numbers as often as booleans.
template <auto Function, class Signature = decltype(Function)>
struct WithFlags;
template <auto Function, class Result, class... Parameters>
struct WithFlags<Function, Result (*)(Parameters...)> {
  static Result Run(std::conditional_t<std::is_same_v<Parameters, bool>, Engine::Flag, Parameters>... arguments) {
    return Function(std::forward<decltype(arguments)>(arguments)...);
  }
};

// Gives rows and functions of MVUINew to the scripts, one line for each:
//
//   operations.Add<SetTextureFillAmount>("SetTextureFillAmount")
//       .Add<FindTrans>("FindTrans", true);
//
// After the name come the defaults of the last parameters. A row that ends with its path needs none for that.
class ScriptOperations {
 public:
  explicit ScriptOperations(Engine::TypeInfo<ScriptTable>& type) : m_type(type) {}

  template <auto Operation, class... Values>
  ScriptOperations& Add(std::string_view name, Values... defaults) {
    m_type.template Method<&WithFlags<Engine::Callable<Operation>()>::Run>(name);
    if constexpr (requires { Operation.kEndsWithPath; }) {
      static_assert(sizeof...(Values) == 0, "its root stands between the values and the path");
      m_type.Defaults("");
    } else if constexpr (sizeof...(Values) > 0) {
      m_type.Defaults(defaults...);
    }
    return *this;
  }

 private:
  Engine::TypeInfo<ScriptTable>& m_type;
};

// The themes.
void DescribePathOperations(ScriptOperations& operations);
void DescribeCanvasOperations(ScriptOperations& operations);
void DescribeKitOperations(ScriptOperations& operations);
void DescribeTweenOperations(ScriptOperations& operations);
void DescribeSceneOperations(ScriptOperations& operations);

}  // namespace UiFacade
