#pragma once

#include "framework/entities/debug_text.h"
#include "framework/system.h"

namespace game {

/// Ensures that only one entity has a marker. If several entities have the marker, the first entity whose key a
/// `Reference` names keeps it. Without such an entity, or if a `Decided` node exists, the event's target keeps the
/// marker. `N` and `Reference` need `std::int64_t Key() const`, `Named` needs `Key()` and `Name()`.
template <class Event, class N, class Reference, class Decided, class Named, class Mark>
class SingleMarkSystem : public EntityLookup {
 public:
  SingleMarkSystem() { On<&SingleMarkSystem::Resolve>(); }

  void Resolve(Event&, N& target, All<NodeList<N>> nodes, All<NodeList<Reference>> references,
               All<Optional<Decided>> decided, All<NodeList<Named>> names) {
    if (nodes.size() < 2) return;
    IEntity* kept = target.Entity;
    std::vector<IEntity*> others;
    std::vector<std::string> texts;
    bool isFound = static_cast<bool>(decided);
    for (N& node : nodes) {
      bool isNamed = HasKeyAmong(node, references);
      if (isNamed && !std::exchange(isFound, true)) kept = node.Entity;
      texts.push_back(NodeText(node, isNamed, names));
      others.push_back(node.Entity);
    }
    std::erase(others, kept);
    Logger->Warn("Only " + kept->ToText() + " may have " + std::string(ClassOf<Mark>().Name) + ", not all of " +
                 DebugText::JoinEnumerable(texts) + "\n" + Debug::StackTrace());
    for (IEntity* other : others) other->RemoveComponentIfPresent<Mark>();
  }

 private:
  template <class List>
  static bool HasKeyAmong(const N& node, const List& references) {
    return std::any_of(references.begin(), references.end(),
                       [&](const Reference& reference) { return reference.Key() == node.Key(); });
  }
  template <class List>
  static std::string NodeText(const N& node, bool isNamed, const List& names) {
    std::string text = node.Entity->ToText();
    for (const Named& named : names) {
      if (named.Key() == node.Key()) text += " " + std::string(named.Name());
    }
    return isNamed ? text + ", referred to" : text;
  }
};

}  // namespace game
