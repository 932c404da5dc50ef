#pragma once

#include <functional>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "engine/values/Dictionary.h"
#include "engine/values/Error.h"
#include "engine/values/Value.h"

namespace Engine {

// What a call to the phone's Java side throws: anything there may be missing or fail.
struct JavaError : Error {
  explicit JavaError(std::string message) : Error("AndroidJavaException", std::move(message)) {}
};

// An object on the phone's Java side, or a class with its static members. Fields are read like methods without
// arguments.
//
//   const int32_t level = JavaObject::Class("android.os.Build$VERSION").Call("SDK_INT").Get<int32_t>();
//
// One that is made here of functions is an object for Java, too: that is how Java calls back, on a thread of its own
// choice. Off the phone all classes are such (JavaControl.h).
class JavaObject {
 public:
  using Arguments = std::vector<Value>;
  using Method = std::function<Value(const Arguments&)>;
  using Methods = Dictionary<std::string, Method>;

  JavaObject(std::nullptr_t = nullptr) {}
  JavaObject(std::string className, Methods methods);

  static JavaObject Class(std::string_view name);
  static JavaObject New(std::string_view className, const Arguments& arguments = {});
  // The app's current activity, which most system methods take as their context.
  static JavaObject Activity();

  Value Call(std::string_view method, const Arguments& arguments = {}) const;
  explicit operator bool() const { return m_content != nullptr; }
  std::string_view ClassName() const;  // empty for null

  // Conversions for arguments and results.
  operator Value() const;
  static JavaObject From(const Value& value);  // null for null

  static constexpr bool isHandle = true;

 private:
  struct Content {
    std::string className;
    Methods methods;
  };
  std::shared_ptr<const Content> m_content;
};

}  // namespace Engine
