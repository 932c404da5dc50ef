#pragma once

#include <functional>
#include <pugixml.hpp>
#include <string>
#include <string_view>
#include <vector>

#include "engine/content/TemplateFormat.h"
#include "engine/device/ContentMistakes.h"
#include "engine/values/Error.h"
#include "engine/values/Type.h"

namespace Engine {

class Object;

// Reads the stored fields of described objects from the elements of a file: plain values are attributes, lists and
// records are elements below. Whatever is wrong is logged with file and line, and the rest is still read.
class FieldReader {
 public:
  FieldReader(std::string_view text, const std::string& file, const AssetFinder& find)
      : m_text(text), m_file(file), m_find(find) {}

  // The outermost element. Throws FormatError when the text is not XML.
  pugi::xml_node Parse();

  using ElementReader = std::function<void(pugi::xml_node element)>;
  // The caller reads one attribute itself, and the elements that name no field, which are mistakes without `readOther`.
  void ReadFields(pugi::xml_node element, Object& object, std::string_view passedAttribute = {},
                  const ElementReader& readOther = {});

  // References are resolved once all objects of the file exist. Assets are found by their paths, others by the caller.
  using ObjectFinder = std::function<Object*(const std::string& name, const ClassInfo& wanted)>;
  void JoinReferences(const ObjectFinder& findObject);

  std::string At(ptrdiff_t offset) const;
  void Complain(pugi::xml_node element, const std::string& message) const {
    ReportMistake(At(element.offset_debug()) + message);
  }
  // An error in here is logged, and the value is skipped.
  template <class Action>
  void Guard(pugi::xml_node element, std::string_view name, const Action& act) const {
    try {
      act();
    } catch (const Error& error) {
      Complain(element, std::string(name) + ": " + error.Message());
    }
  }

 private:
  struct Reference {
    const Type* type;
    void* place;
    std::string path;
    ptrdiff_t offset;
  };

  void ReadRecord(pugi::xml_node element, const ClassInfo& info, void* place, std::string_view passedAttribute = {},
                  const ElementReader& readOther = {});
  void ReadValue(pugi::xml_node element, std::string_view name, const Type& type, void* place, const char* text);
  void ReadElement(pugi::xml_node element, const Type& type, void* place);
  void ReadList(pugi::xml_node element, const Type& type, void* place);

  std::string_view m_text;
  const std::string& m_file;
  const AssetFinder& m_find;
  pugi::xml_document m_document;
  std::vector<Reference> m_references;
  int m_depth = 0;  // nesting depth of records
};

}  // namespace Engine
