#pragma once

#include "framework/collections/bidirectional_map.h"
#include "framework/handlers/handler_factory.h"

namespace game {

/// Maps classes to numbers and back. The factory creates new numbers.
class TypeIdMap {
 public:
  using IdFactory = std::function<std::int64_t(const ClassInfo& type)>;
  explicit TypeIdMap(IdFactory factory) : factory(std::move(factory)) {}
  virtual ~TypeIdMap() = default;

  virtual std::int64_t GetOrCreate(const ClassInfo& type);  // throws DuplicateTypeIdException
  std::int64_t GetId(const ClassInfo& type) { return GetOrCreate(type); }
  const ClassInfo& TypeOf(std::int64_t id) const;  // throws UnknownTypeIdException

 private:
  BidirectionalMap<const ClassInfo*, std::int64_t> ids;
  IdFactory factory;
};

/// Assigns each component class a bit for masks and node descriptions: 1, 2, 3 ..., in the order of first use. All
/// engines of the process share these bits.
class ComponentTypeIndex final : public IHandlerProcessor {
 public:
  static unsigned IndexOf(const ClassInfo& type) {
    return type.Index < bits.size() && bits[type.Index] ? bits[type.Index] : Assign(type);
  }
  void Process(Handler& handler) override;  // so that the classes that handlers use get the first bits

 private:
  static unsigned Assign(const ClassInfo& type);
  static std::vector<unsigned> bits;  // by ClassInfo::Index; 0 if not assigned yet
};

}  // namespace game
