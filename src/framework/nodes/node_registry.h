/*
 * Declares the lookup from component types to node descriptions and its implementation.
 * RegisterDescription fills all the lists together, and the other methods only read them. The
 * lists hold plain pointers, so the descriptions must outlive the registry.
 */
#pragma once

#include "framework/node.h"

namespace game {

/// Holds the node descriptions of an engine, by the components that they name.
class INodeRegistry {
 public:
  using Descriptions = std::vector<const NodeDescription*>;

  virtual ~INodeRegistry() = default;
  virtual bool RegisterDescription(const NodeDescription& description) = 0;  // false if already registered
  // Covers descriptions that require the type as well as those that exclude it.
  virtual const Descriptions& DescriptionsMentioning(const ClassInfo& type) const = 0;
  virtual const Descriptions& DescriptionsExcluding(const ClassInfo& type) const = 0;
  // These name excluded types only, so an entity without components matches them.
  virtual const Descriptions& DescriptionsWithoutRequirements() const = 0;
  virtual const Descriptions& AllDescriptionsWithComponents() const = 0;
  virtual bool IsRegistered(const NodeDescription& description) const = 0;
};

class NodeRegistry : public INodeRegistry {
 public:
  // Also returns false for the empty description, which is never stored.
  bool RegisterDescription(const NodeDescription& description) override;
  const Descriptions& DescriptionsMentioning(const ClassInfo& type) const override;
  const Descriptions& DescriptionsExcluding(const ClassInfo& type) const override;
  const Descriptions& DescriptionsWithoutRequirements() const override { return withoutRequirements; }
  const Descriptions& AllDescriptionsWithComponents() const override { return all; }
  bool IsRegistered(const NodeDescription& description) const override;

 private:
  std::vector<Descriptions> byComponent, byExcluded;  // by component bit
  Descriptions withoutRequirements, all;
  BitSet registered;  // by NodeDescription::Index
};

}  // namespace game
