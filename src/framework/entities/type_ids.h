#pragma once

#include "framework/collections/bidirectional_map.h"
#include "framework/handlers/handler_factory.h"

namespace game {

/// Numbers for classes, both ways; new ones come from the factory.
class TypeIdMap {
 public:
  using IdFactory = std::function<std::int64_t(const ClassInfo& type)>;
  explicit TypeIdMap(IdFactory factory) : factory(std::move(factory)) {}
  virtual ~TypeIdMap() = default;

  virtual std::int64_t GetOrCreate(const ClassInfo& type);  // DuplicateTypeIdException
  std::int64_t GetId(const ClassInfo& type) { return GetOrCreate(type); }
  const ClassInfo& TypeOf(std::int64_t id) const;  // UnknownTypeIdException

 private:
  BidirectionalMap<const ClassInfo*, std::int64_t> ids;
  IdFactory factory;
};

/// The bit of each component class in masks and descriptions: 1, 2, 3 ... in the order in which they are first asked
/// for. Shared by all engines of the process.
class ComponentTypeIndex final : public IHandlerProcessor {
 public:
  static unsigned IndexOf(const ClassInfo& type) {
    return type.Index < bits.size() && bits[type.Index] ? bits[type.Index] : Assign(type);
  }
  void Process(Handler& handler) override;  // the classes that handlers name get the first bits

 private:
  static unsigned Assign(const ClassInfo& type);
  static std::vector<unsigned> bits;  // by ClassInfo::Index; 0 for none yet
};

}  // namespace game
