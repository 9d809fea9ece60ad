/*
 * Holds the configuration as a tree of named nodes and resolves slash-separated paths in it.
 * ConfigPathCursor splits a path into segments, and both lookup and creation follow them from
 * child to child. Merge and AddChild call each other to join two trees.
 */
#include "services/config/config_tree.h"

namespace game {

// "//a/b/" becomes "a/b", and a path of slashes alone becomes empty.
std::string_view WithoutSlashes(std::string_view path) {
  auto first = path.find_first_not_of('/');
  if (first == path.npos) return {};
  return path.substr(first, path.find_last_not_of('/') - first + 1);
}

static PerRun<std::shared_ptr<ConfigNode>> current;

void ConfigPathCursor::Set(std::string_view path) {
  segments.clear();
  next = 0;
  for (;;) {
    std::size_t end = path.find('/');
    segments.push_back(path.substr(0, end));
    if (end == path.npos) break;
    path.remove_prefix(end + 1);
  }
  DropParentSteps();
}

// Each ".." at the end removes itself and one segment before it: "a/b/.." has three segments and
// one step, which leaves "a". Only steps at the end of the path are counted.
void ConfigPathCursor::DropParentSteps() {
  std::size_t steps = 0;
  while (steps < segments.size() && segments[segments.size() - 1 - steps] == "..") ++steps;
  // "a/../.." has two steps but only three segments, and 4 > 3, so it throws.
  if (2 * steps > segments.size()) throw ArgumentError("a path leads out of the configuration");
  segments.resize(segments.size() - 2 * steps);
}

std::shared_ptr<ConfigNode> ConfigNode::GetChild(std::string_view path) {
  if (path.empty()) return nullptr;
  // Requires that a shared_ptr owns this node.
  auto node = shared_from_this();
  for (ConfigPathCursor cursor(WithoutSlashes(path)); cursor.HasNext();) {
    auto* child = node->children.Find(cursor.Next());
    if (!child) return nullptr;
    node = *child;
  }
  return node;
}

ConfigNode& ConfigNode::GetOrCreateChild(std::string_view path) {
  ConfigNode* node = this;
  path = WithoutSlashes(path);
  // An empty path means the node itself here, whereas GetChild returns null for it.
  if (path.empty()) return *node;
  for (ConfigPathCursor cursor(path); cursor.HasNext();) {
    std::string name(cursor.Next());
    auto* child = node->children.Find(name);
    node = (child ? *child : node->children.Add(name, std::make_shared<ConfigNode>(name))).get();
  }
  return *node;
}

// A node with another name becomes a child; with the same name, only the children are joined and
// this node keeps its own Value. Added nodes are shared with the other tree, not copied.
void ConfigNode::Merge(const std::shared_ptr<ConfigNode>& other) {
  if (other->Name != Name) return AddChild(other->Name, other);
  for (auto& [name, child] : other->children) AddChild(name, child);
}

void ConfigNode::AddChild(const std::string& name, std::shared_ptr<ConfigNode> node) {
  if (auto* child = children.Find(name)) {
    (*child)->Merge(node);
  } else {
    children.Add(name, std::move(node));
  }
}

std::shared_ptr<ConfigNode>& ConfigRoot::Current() { return current; }

}  // namespace game
