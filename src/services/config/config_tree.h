#pragma once

#include "services/config/config_data.h"

namespace game {

std::string_view WithoutSlashes(std::string_view path);  // "/a/b/" becomes "a/b"

/// Splits a path such as "a/b" into steps. Each ".." at the end of the path removes one step before it.
class ConfigPathCursor {
 public:
  explicit ConfigPathCursor(std::string_view path) { Set(path); }
  void Set(std::string_view path);
  bool HasNext() const { return next < segments.size(); }
  std::string_view Next() { return segments[next++]; }
  void DropParentSteps();  // throws ArgumentError if there are more ".." than steps

 private:
  std::vector<std::string_view> segments;
  std::size_t next = 0;
};

/// Holds a folder of the configuration, and the document that was merged from its files.
class ConfigNode : public std::enable_shared_from_this<ConfigNode> {
 public:
  ConfigNode() = default;
  explicit ConfigNode(std::string name) : Name(std::move(name)) {}

  const std::string Name;             // empty for the root
  std::shared_ptr<ConfigData> Value;  // null for a folder without files
  bool HasValue() const { return Value != nullptr; }

  std::shared_ptr<ConfigNode> GetChild(std::string_view path);  // null for an unknown or empty path
  ConfigNode& GetOrCreateChild(std::string_view path);          // returns this node for an empty path
  std::vector<std::shared_ptr<ConfigNode>> Children() const { return children.Values(); }

  /// Adds the folders that are missing here. Folders that exist here keep their documents.
  void Merge(const std::shared_ptr<ConfigNode>& other);
  void AddChild(const std::string& name, std::shared_ptr<ConfigNode> node);

 private:
  OrderedMap<std::string, std::shared_ptr<ConfigNode>> children;
};

/// Holds the configuration that was loaded at start, with the server's additions.
struct ConfigRoot {
  static std::shared_ptr<ConfigNode>& Current();
};

}  // namespace game
