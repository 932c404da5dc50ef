/*
 * Registers XmlDriver with its two functions for scripts, which may leave out Generate's parent
 * and so pass null.
 */
#include "ui/legacy/module.h"

#include "engine/scene/Node.h"
#include "engine/values/TypeInfo.h"
#include "ui/legacy/xml/XmlDriver.h"

void Xml2UPrefab::XmlDriver::Describe(Engine::TypeInfo<XmlDriver>& type) {
  type.Method<&XmlDriver::Generate>("Generate").Defaults(nullptr).Method<&XmlDriver::Write>("Write");
}

void DescribeLegacyXml(Engine::ClassRegistry& registry) {
  registry.Add<Xml2UPrefab::XmlDriver>();
}
