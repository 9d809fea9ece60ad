/*
 * Keeps one optional table of settings for each thread, keyed by the address of a ClassInfo.
 */
#include "framework/engine/thread_settings.h"

namespace game {
namespace {

thread_local std::optional<OrderedMap<const ClassInfo*, Boxed>> table;

}  // namespace

// A second call discards the earlier entries, and with them every reference that Get returned.
void ThreadSettings::Begin() { table.emplace(); }
bool ThreadSettings::HasCurrent() { return table.has_value(); }
// A thread without a table gets false here, while Get and Add throw.
bool ThreadSettings::Contains(const ClassInfo& key) { return table && table->Contains(&key); }
const Boxed& ThreadSettings::Get(const ClassInfo& key) {
  if (!table) throw InvalidOperationError("this thread has no settings");
  return table->At(&key);
}
void ThreadSettings::Add(const ClassInfo& key, Boxed value) {
  if (!table) throw InvalidOperationError("this thread has no settings");
  table->Add(&key, std::move(value));
}

}  // namespace game
