/*
 * Keeps a table of count callbacks by type name, which a pool enters when it is first used and
 * Trace reads out, and words the pools' warnings. s_mutex guards only the table.
 */
#include "base/containers/RentPool.h"

#include "base/runtime/FightDebuger.h"
#include "engine/values/CallStack.h"
#include "engine/values/Format.h"

namespace MavoGame {

std::mutex ObjectPoolTracer::s_mutex;
Engine::Dictionary<std::string, ObjectPoolTracer::Callback> ObjectPoolTracer::s_stats;

void ObjectPoolTracer::Register(const std::type_info& type, TraceCallback rentCountCallback,
                                TraceCallback returnCountCallback) {
  const std::scoped_lock lock(s_mutex);
  s_stats.Add(Engine::ReadableName(type.name()), {std::move(rentCountCallback), std::move(returnCountCallback)});
}

void ObjectPoolTracer::Trace(std::string& sb) {
  const std::scoped_lock lock(s_mutex);
  // The counts lock their pool while s_mutex is held. Taking s_mutex under a pool's lock would
  // reverse that order and could deadlock; the two Log methods below don't take it.
  for (const auto& [name, counts] : s_stats) {
    sb += Engine::Format("{0}: {1} rented, {2} free\n", name, counts.RentCount(), counts.ReturnCount());
  }
}

void ObjectPoolTracer::LogManyRents(const std::type_info& type, int32_t count) {
  Debuger::LogError("", "ObjectPool{0} gives out objects that don't come back: {1}",
                    {Engine::ReadableName(type.name()), count});
}

void ObjectPoolTracer::LogNullReturn(const std::type_info& type) {
  Debuger::LogError("", "Returning Null object in ObjectPool{0}!", {Engine::ReadableName(type.name())});
}

}  // namespace MavoGame
