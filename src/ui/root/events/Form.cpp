/*
 * Reads a form field from its node; one without any text still gives its key, with an empty value.
 */
#include "ui/root/events/Form.h"

#include "core/scene/ComponentSearch.h"
#include "engine/text/Text.h"

std::string FormParam::ParamKey() const {
  return GetNode().Name();
}

std::string FormParam::ParamValue() const {
  auto* text = GetOneWidget<Engine::Text>(&GetNode());
  return text ? text->GetText() : std::string();
}
