#pragma once

#include <memory>
#include <string_view>
#include <vector>

#include "assets/pools/ObjectPoolPro.h"
#include "assets/resources/PoolType.h"

namespace Assets {

// Whoever works with a pool holds it, because a callback may reload the game and so replace all pools.
using PoolPtr = std::shared_ptr<ObjectPoolPro>;

// The pools of ResMgr, made from one constant table.
class PoolTable {
 public:
  static PoolTable& Current();
  static std::string_view PackageOf(std::string_view key);  // empty for a key without a pool

  void Build(RESOURCE_LEVEL level);  // in place of the pools before
  PoolPtr Find(std::string_view key) const;
  const std::vector<PoolPtr>& Pools() const { return m_pools; }  // in the table's order

 private:
  std::vector<PoolPtr> m_pools;
};

}  // namespace Assets
