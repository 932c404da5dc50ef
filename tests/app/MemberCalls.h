#pragma once

#include <memory>
#include <set>
#include <string>
#include <vector>

#include "engine/script/ScriptState.h"

// Wrong calls of described members as Lua chunks, and a script state that can run them. In a chunk, Class"Name" is the
// table of a class, Sample"Name" a new object of it and `destroyed` a node that was destroyed.
class MemberCalls {
 public:
  struct Member {
    std::string name;
    std::vector<std::string> chunks;
  };
  // The constructors, fields and methods that the class itself gives to scripts. One argument at a time is wrong while
  // the others are plausible, so that the call gets as far as it can.
  static std::vector<Member> Of(const Engine::ClassInfo& info);

  MemberCalls();
  ~MemberCalls();
  // Lua errors are expected and dropped.
  void Run(const std::string& chunk) { Evaluate(chunk); }
  // Null when there is no way to get an object of the class.
  Engine::Value Sample(const Engine::ClassInfo& info);

 private:
  Engine::Value Evaluate(const std::string& chunk);
  Engine::Value MakeAsScriptsDo(const Engine::ClassInfo& info);
  Engine::Value MakeByDefault(const Engine::ClassInfo& info);

  std::shared_ptr<Engine::ScriptState> m_scripts = Engine::ScriptState::Make();
  std::set<const Engine::ClassInfo*> m_beingMade;  // a constructor may want an object of its own class
};
