#pragma once

#include <map>
#include <set>
#include <string>
#include <string_view>
#include <unordered_map>
#include <vector>

#include "app/reference/Declarations.h"

namespace Reference {

// The place in a Describe function that gives a class one of its members:
//
//   .Method<&Desk::Find>("Find")     DescribeFields<&Desk::width, &Desk::height>(type)     .Raw("Add", Add)
struct Row {
  std::string name;                     // in scripts; empty for a constructor
  size_t argument = 0;                  // which one of the call the name is
  bool isBeginning = false;             // the rest of the name is computed
  std::vector<TokenRange> expressions;  // what the member is made of: a function, a field, a getter and a setter
  TokenRange body;                      // of the function that the row stands in
  std::string comment;                  // above the row
  bool isOneOfMany = false;             // the comment stands above several members
};

// Finds the rows of a class. Describe functions may call others that describe a part of the class, or of many classes.
class Descriptions {
 public:
  Descriptions(const Declarations& declarations, const std::vector<const SourceText*>& sources);

  std::vector<Row> RowsOf(std::string_view cppClass) const;

  struct Place {
    const SourceText* source;
    int line;
  };
  // Where the sources have this text as a string.
  const std::vector<Place>& TextsNamed(std::string_view text) const;

 private:
  struct Root {
    std::string described;        // as it is written: TypeInfo<described>
    std::string scope;            // of the Describe function; empty for a lambda
    const Declaration* function;  // null for a lambda
    TokenRange body;
    bool IsOf(std::string_view cppClass) const;
  };

  void FindRoots(const SourceText& source);
  bool Describes(const Declaration& function) const;
  void AddRows(std::vector<Row>& rows, const TokenRange& body, std::set<const Declaration*>& seen) const;
  // The functions of that name that describe members for their caller.
  std::vector<const Declaration*> Called(const SourceText& caller, std::string_view name) const;

  const Declarations& m_declarations;
  std::multimap<std::string, Root> m_roots;  // by the last part of the described name
  std::unordered_map<std::string_view, std::vector<Place>> m_texts;
};

}  // namespace Reference
