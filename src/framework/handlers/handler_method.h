#pragma once

#include "framework/any_of.h"

namespace game {

class EcsSystem;

struct HandlerOptions {
  bool Pinned = false;         // a missing node throws, and a dropped call is logged
  bool LogMismatches = false;  // a missing node is logged
};

template <auto Method>
constexpr std::string_view TextOf() {
  return __PRETTY_FUNCTION__;
}

/// "Sound" of &game::HornSystem::Sound, also of a method template.
template <auto Method>
constexpr std::string_view MethodName() {
  std::string_view text = TextOf<Method>();
  text = text.substr(text.find("Method = ") + 9);
  std::size_t start = 0, end = 0;
  for (int depth = 0; end < text.size(); ++end) {
    char c = text[end];
    if (depth == 0 && (c == ';' || c == ']')) break;
    if (c == '<' || c == '(') ++depth;  // clang writes "(anonymous namespace)", therefore brackets are counted
    if (c == '>' || c == ')') --depth;
    if (depth == 0 && c == ':') start = end + 1;
  }
  text = text.substr(start, end - start);
  return text.substr(0, text.find('<'));
}

/// A method of a system that handles events.
struct HandlerMethod {
  struct Predecessor {
    const ClassInfo* DeclaringClass;
    std::string_view Name;
  };
  using Invoker = void (*)(EcsSystem& system, EcsEvent& event, void* const* values);

  std::string_view Name;
  const ClassInfo* DeclaringClass;
  const ClassInfo* EventType;
  Invoker Call;
  bool Late;
  HandlerOptions Options;
  std::vector<HandlerArgument> Arguments = {};
  std::vector<Predecessor> Predecessors = {};

  std::string Text() const;  // "Sound(HornEvent, VehicleNode)": handlers run in the order of their texts

  /// Runs this handler after another handler of the same event. If that order is impossible, the engine does not start,
  /// and HandlerOrderException says what to change.
  template <auto Earlier>
  HandlerMethod& After() {
    Predecessors.push_back({&ClassOfMember(Earlier), MethodName<Earlier>()});
    return *this;
  }

 private:
  template <class S, class Function>
  static const ClassInfo& ClassOfMember(Function S::*) {
    return ClassOf<S>();
  }
};

/// The handlers of a method that takes AnyOf.
struct HandlerMethods {
  std::span<HandlerMethod> Methods;

  template <auto Earlier>
  HandlerMethods& After() {
    for (HandlerMethod& method : Methods) method.After<Earlier>();
    return *this;
  }
};

HandlerMethod& AddMethod(EcsSystem& system, HandlerMethod&& method, std::initializer_list<HandlerArgument> arguments);

/// Calls a method with an event of class E. P are the classes of its further parameters.
template <auto Method, class S, class E, class... P>
struct HandlerOf {
  template <std::size_t... I>
  static void Unpack(S& system, E& event, void* const* values, std::index_sequence<I...>) {
    (system.*Method)(event, Parameter<P>::Read(values[I])...);
  }
  static void Call(EcsSystem& system, EcsEvent& event, void* const* values) {
    Unpack(static_cast<S&>(system), static_cast<E&>(event), values, std::index_sequence_for<P...>());
  }
  static HandlerMethod& Add(EcsSystem& system, bool late, HandlerOptions options) {
    static_assert(std::is_base_of_v<EcsEvent, E>, "a handler takes its event first, by reference");
    return AddMethod(system, {MethodName<Method>(), &ClassOf<S>(), &ClassOf<E>(), &Call, late, options},
                     {Parameter<P>::Describe()...});
  }
};
template <auto Method, class S, class E, class N, class... P>
struct HandlerOf<Method, S, When<E, N>, P...> {
  template <std::size_t... I>
  static void Unpack(S& system, When<E, N> cause, void* const* values, std::index_sequence<I...>) {
    (system.*Method)(cause, Parameter<P>::Read(values[I + 1])...);
  }
  static void Call(EcsSystem& system, EcsEvent& event, void* const* values) {
    Unpack(static_cast<S&>(system), {static_cast<E&>(event), Parameter<N&>::Read(values[0])}, values,
           std::index_sequence_for<P...>());
  }
  static HandlerMethod& Add(EcsSystem& system, bool late, HandlerOptions options) {
    return AddMethod(system, {MethodName<Method>(), &ClassOf<S>(), &ClassOf<E>(), &Call, late, options},
                     {Parameter<N&>::Describe(), Parameter<P>::Describe()...});
  }
};

template <auto Method, class S, class E, class... P>
HandlerMethod& PublishHandler(EcsSystem& system, void (S::*)(E&, P...), bool late, HandlerOptions options) {
  return HandlerOf<Method, S, E, P...>::Add(system, late, options);
}
// Methods that take AnyOf get one handler for each event and node of the list.
template <auto Method, class S, class E, class... N, class... P>
HandlerMethods PublishHandler(EcsSystem& system, void (S::*)(E&, AnyOf<N...>, P...), bool late,
                              HandlerOptions options) {
  HandlerMethod& last = (HandlerOf<Method, S, E, N&, P...>::Add(system, late, options), ...);
  return {{&last + 1 - sizeof...(N), sizeof...(N)}};
}
template <auto Method, class S, class... E, class... P>
HandlerMethods PublishHandler(EcsSystem& system, void (S::*)(AnyOf<E...>, P...), bool late, HandlerOptions options) {
  HandlerMethod& last = (HandlerOf<Method, S, E, P...>::Add(system, late, options), ...);
  return {{&last + 1 - sizeof...(E), sizeof...(E)}};
}
template <auto Method, class S, class... E, class... N, class... P>
HandlerMethods PublishHandler(EcsSystem& system, void (S::*)(AnyOf<E...>, AnyOf<N...>, P...), bool late,
                              HandlerOptions options) {
  auto addNodes = [&]<class Event>(std::type_identity<Event>) -> HandlerMethod& {
    return (HandlerOf<Method, S, Event, N&, P...>::Add(system, late, options), ...);
  };
  HandlerMethod& last = (addNodes(std::type_identity<E>()), ...);
  constexpr std::size_t count = sizeof...(E) * sizeof...(N);
  return {{&last + 1 - count, count}};
}

}  // namespace game
