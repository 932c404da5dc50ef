/*
 * Walks the class registry once to copy values, and writes them back on request; classes
 * registered later are not covered.
 */
#include "support/SavedStatics.h"

#include "engine/values/ClassInfo.h"

SavedStatics::SavedStatics() {
  for (const Engine::ClassInfo* info : Engine::ClassRegistry::Instance().Classes()) {
    for (const Engine::FieldInfo& field : info->Fields()) {
      // Fields without an address have no single place to read, and the others skipped here
      // couldn't be read or written back.
      if (!field.address || field.isReadOnly || !field.type->read || !field.type->write) continue;
      m_values.emplace_back(&field, field.type->read(field.address));
    }
  }
}

void SavedStatics::Restore() const {
  for (const auto& [field, value] : m_values) field->type->write(field->address, value);
}
