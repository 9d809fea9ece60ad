#pragma once

#include "framework/event.h"
#include "framework/node.h"

namespace game {

/// An event E that was sent to an entity with the components of N. Only used in AnyOf.
template <class E, class N>
struct When {
  E& Event;
  N& Target;
};

struct NoNode {};
template <class T>
struct CauseTraits {
  static constexpr bool IsEvent = std::is_base_of_v<EcsEvent, T>;
  template <class X>
  static constexpr bool Is = std::is_same_v<X, T>;
  static auto& NodeOf(T& cause) { return cause; }
};
template <class E, class N>
struct CauseTraits<When<E, N>> {
  static constexpr bool IsEvent = false;
  template <class X>
  static constexpr bool Is = std::is_same_v<X, E> || std::is_same_v<X, N>;
  static N& NodeOf(When<E, N>& cause) { return cause.Target; }
};

/// The event or node that has called a handler. For handlers with several causes:
///
///   void ShowPrice(AnyOf<PriceChangedEvent, SaleStartedEvent>, OfferNode& offer);
///   void ShowRules(ComponentAddedEvent&, AnyOf<RowNode, RoomNode> changed);
///   void Refresh(AnyOf<When<ComponentAddedEvent, OfferNode>, When<PriceChangedEvent, ItemNode>> change);
///
/// Each cause calls the handler as if it were the only one. An AnyOf of nodes can be used like a `Node&`.
template <class... T>
class AnyOf : public std::conditional_t<(CauseTraits<T>::IsEvent && ...), NoNode, Node> {
 public:
  template <class C>
    requires(std::is_same_v<C, T> || ...)
  AnyOf(C& cause) : cause(&cause), place(PlaceOf<C>) {
    if constexpr (!CauseTraits<C>::IsEvent) this->Entity = CauseTraits<C>::NodeOf(cause).Entity;
  }

  /// Whether this event or node has called the handler.
  template <class X>
  bool Is() const {
    static_assert((CauseTraits<T>::template Is<X> || ...), "it is not in the list");
    return ((place == PlaceOf<T> && CauseTraits<T>::template Is<X>) || ...);
  }
  /// Calls `action` with the event, the node or the When, as its own type.
  template <class Action>
  void Visit(Action&& action) const {
    (void)((place == PlaceOf<T> && (action(*static_cast<T*>(cause)), true)) || ...);
  }
  /// Converts to a base class that all events or nodes of the list share.
  template <class B>
    requires(std::is_base_of_v<B, T> && ...)
  operator B&() const {
    B* base = nullptr;
    Visit([&](B& found) { base = &found; });
    return *base;
  }

 private:
  template <class C>
  static constexpr std::size_t PlaceOf = [] {
    std::size_t place = 0;
    (void)((std::is_same_v<C, T> || (++place, false)) || ...);
    return place;
  }();

  void* cause;
  std::size_t place;  // index of the cause's class in the list
};

}  // namespace game
