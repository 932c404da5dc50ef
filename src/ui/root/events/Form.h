#pragma once

#include <string>

#include "engine/scene/Component.h"
#include "engine/values/TypeInfoFwd.h"

// Marks a node whose fields go into the message of every button on or below it. In windows that scripts run, the
// callbacks of buttons don't get them.
class Form : public Engine::Component {
 public:
  static void Describe(Engine::TypeInfo<Form>& type);
};

// A field of a form.
class FormParam : public Engine::Component {
 public:
  std::string ParamKey() const;    // the name of its node
  std::string ParamValue() const;  // of the first text on or below its node, hidden or not

  static void Describe(Engine::TypeInfo<FormParam>& type);
};
