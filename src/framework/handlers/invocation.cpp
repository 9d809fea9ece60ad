#include "framework/handlers/invocation.h"

#include "framework/entities/entity_internal.h"
#include "framework/needs/log.h"

namespace game {
namespace {

using Span = std::span<Node* const>;
constexpr std::size_t SpanWords = sizeof(Span) / sizeof(void*);

bool IsNodeCurrent(const Node& node, const HandlerArgument& argument) {
  const NodeDescription& description = *argument.NodeInfo->Description;
  return description.IsEmpty || (node.Entity->IsAlive() && Internal(*node.Entity).MatchesDescription(description));
}

}  // namespace

Invocation::~Invocation() {
  if (block != few) delete[] block;
}

void Invocation::Reserve(std::size_t words) {
  if (words <= capacity) return;
  void** larger = new void*[words];
  if (block != few) delete[] block;
  block = larger;
  capacity = static_cast<unsigned>(words);
}

void Invocation::Prepare(void* value) {
  stamp = handler->Version;
  count = 1;
  block[0] = value;
}

void Invocation::Prepare(unsigned calls, std::span<void* const> values, std::span<const List> lists,
                         std::span<Node* const> nodes) {
  Reserve(values.size() + lists.size() * SpanWords + nodes.size());
  stamp = handler->Version;
  count = calls;
  std::copy(values.begin(), values.end(), block);
  if (lists.empty()) return;

  auto* spans = reinterpret_cast<Span*>(block + values.size());
  auto** copied = reinterpret_cast<Node**>(spans + lists.size());
  std::copy(nodes.begin(), nodes.end(), copied);
  for (std::size_t i = 0; i < lists.size(); ++i) new (spans + i) Span(copied + lists[i].First, copied + lists[i].Last);
  const auto& arguments = handler->Signature.Arguments;
  for (std::size_t i = 0; i < values.size(); ++i) {  // the value of a collection is its index in `lists`
    if (arguments[i % arguments.size()].IsCollection) block[i] = spans + reinterpret_cast<std::uintptr_t>(values[i]);
  }
}

void Invocation::Run(EcsEvent& event) const {
  const std::size_t width = handler->Signature.Arguments.size();
  void* const* values = block;
  for (unsigned i = 0; i < count; ++i, values += width) {
    if (IsCurrent()) {
      handler->Invoke(event, values);
    } else {
      RunChecked(event, values);
    }
  }
}

/// Calls the handler with the nodes that still match, because the handler was invalidated after the preparation.
void Invocation::RunChecked(EcsEvent& event, void* const* values) const {
  const auto& arguments = handler->Signature.Arguments;
  std::vector<void*> kept(values, values + arguments.size());
  std::vector<Span> spans(arguments.size());
  std::vector<std::vector<Node*>> lists(arguments.size());
  for (std::size_t i = 0; i < arguments.size(); ++i) {
    const HandlerArgument& argument = arguments[i];
    if (argument.IsCollection) {  // removes nodes that no longer match, but still calls the handler
      for (Node* node : *static_cast<const Span*>(values[i])) {
        if (IsNodeCurrent(*node, argument)) lists[i].push_back(node);
      }
      spans[i] = lists[i];
      kept[i] = &spans[i];
    } else if (!argument.IsOptional && !IsNodeCurrent(*static_cast<Node*>(values[i]), argument)) {
      if (handler->Method.Options.Pinned) {
        Log::LoggerOf<Invocation>().Warn("A call was dropped because its node no longer matches: " + handler->ToText());
      }
      return;
    }
  }
  handler->Invoke(event, kept.data());
}

}  // namespace game
