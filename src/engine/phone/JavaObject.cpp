/*
 * Finds classes by name through JavaControl and runs their methods, which are functions in a
 * table. Classes and objects are the same type: New calls "<init>" on the class and converts the
 * answer to an object. Copies share one constant content. A missing class, object or method ends
 * in a JavaError.
 */
#include "engine/phone/JavaObject.h"

#include "engine/phone/JavaControl.h"
#include "engine/phone/ServiceRecord.h"
#include "engine/values/TypeInfo.h"

namespace Engine {

JavaObject::JavaObject(std::string className, Methods methods)
    : m_content(std::make_shared<Content>(std::move(className), std::move(methods))) {}

JavaObject JavaObject::Class(std::string_view name) {
  if (const JavaObject found = JavaControl::FindClass(name)) return found;
  throw JavaError("There is no class " + std::string(name));
}

JavaObject JavaObject::New(std::string_view className, const Arguments& arguments) {
  return From(Class(className).Call("<init>", arguments));
}

JavaObject JavaObject::Activity() {
  return From(Class("game.Player").Call("currentActivity"));
}

std::string_view JavaObject::ClassName() const {
  // The view points into the shared content, so it must not outlive the last copy of the object.
  return m_content ? std::string_view(m_content->className) : std::string_view();
}

Value JavaObject::Call(std::string_view method, const Arguments& arguments) const {
  if (!m_content) throw JavaError("There is no object to call " + std::string(method));
  const std::string name = m_content->className + "." + std::string(method);
  const Method* function = m_content->methods.Find(method);
  if (!function) throw JavaError("There is no method " + name);
  // Noted before the function runs, so a call that throws is listed too. Record arguments are left
  // out.
  if (ServiceRecord::IsWanted()) {
    std::vector<std::string> texts;
    for (const Value& argument : arguments) {
      if (!argument.Is<Record>()) texts.push_back(argument.Text());
    }
    ServiceRecord::Note(name, texts);
  }
  return (*function)(arguments);
}

JavaObject::operator Value() const {
  return Conversion<JavaObject>::To(*this);
}

JavaObject JavaObject::From(const Value& value) {
  return Conversion<JavaObject>::From(value);
}

}  // namespace Engine
