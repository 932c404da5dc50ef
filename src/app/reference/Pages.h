#pragma once

#include <string>
#include <vector>

namespace Reference {

struct PageParameter {
  std::string name, type;
  std::string defaultValue = {};  // as Lua writes it
  bool isOptional = false;        // a call may leave it out
  bool takesNil = false;
  bool takesNumber = false;  // in place of a member of its enumeration
};

// One member as a script author reads it.
struct PageMember {
  enum class Kind { Constructor, Field, Method };
  Kind kind = Kind::Field;
  std::string name;
  std::string comment;
  std::string type;  // of a field
  std::vector<PageParameter> parameters;
  std::vector<PageParameter> results;  // the first one has no name, those handed back through arguments do
  bool isStatic = false;               // of the class, not of its objects
  bool isReadOnly = false;
  bool isVariadic = false;  // it reads its arguments itself
};

struct Page {
  std::string name;
  std::string comment;
  std::string folder;  // of the C++ that declares it
  std::vector<std::string> bases;
  std::vector<PageMember> members;  // first constructors, then those of objects, then those of the class
  bool isEnumeration = false;
  bool isGlobal = true;  // scripts have a table of that name
};

struct Pages {
  std::vector<Page> all;             // by name
  std::vector<std::string> missing;  // members whose place in the sources was not found
};

// Joins what the registry knows of all classes with what the C++ sources below a folder say of them. Throws when there
// are none.
Pages MakePages(const std::string& sourceFolder);

}  // namespace Reference
