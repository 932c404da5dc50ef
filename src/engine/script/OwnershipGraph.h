#pragma once

#include <map>
#include <memory>
#include <unordered_map>
#include <unordered_set>
#include <vector>

#include "engine/values/Type.h"

namespace Engine {

// Finds the script functions and tables that C++ holds only on behalf of the scripts: in records that no one but
// scripts, or other such records, owns.
//
// It counts references. A shared block (a record, a Table, a List) is internal once every owner of it has been seen;
// then its described fields are followed, and count as owners in turn. What no description shows is never seen, so it
// stays external: the graph errs on the side of keeping things alive. It is a snapshot, good until C++ or a script
// runs.
class OwnershipGraph {
 public:
  // Whether the described fields of the class can lead to a script function or table.
  static bool MayHoldScripts(const ClassInfo& info);

  // `record` is the very shared_ptr by which a script's handle owns it.
  void AddRoot(const std::shared_ptr<void>& record, const ClassInfo& info);

  bool IsInternal(const std::shared_ptr<void>& record) const;
  long InternalHolders(const ScriptAnchor& anchor) const;
  // What the record leads to through internal blocks. An anchor may come more than once.
  std::vector<const ScriptAnchor*> AnchorsOf(const std::shared_ptr<void>& record) const;

 private:
  // What an owner sees of a block: a record of a class, or a container of a type.
  struct Content {
    const ClassInfo* info;
    const Type* type;
    void* address;
  };
  struct Block {
    long unseenOwners;
    std::vector<Content> contents;
    std::vector<const Block*> owned;
    std::vector<const ScriptAnchor*> anchors;
  };

  Block& CountOwner(const std::weak_ptr<void>& shared, const Content& content);
  void VisitFields(Block& block, const ClassInfo& info, void* record);
  void Visit(Block& block, const Type& type, void* address);
  void VisitHolder(Block& block, const Type& type, void* address);
  void CountAnchor(Block& block, const ScriptReference& reference);

  std::map<std::weak_ptr<void>, Block, std::owner_less<>> m_blocks;
  std::vector<Block*> m_toVisit;
  std::unordered_set<const void*> m_seenHolders;  // a member may be described twice, and must count once
  std::unordered_map<const ScriptAnchor*, long> m_anchorHolders;
};

}  // namespace Engine
