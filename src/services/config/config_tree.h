#pragma once

#include "services/config/config_data.h"

namespace game {

std::string_view WithoutSlashes(std::string_view path);  // "/a/b/" is "a/b"

/// The steps of a path: "a/b". Each ".." at its end takes itself and one step before it away.
class ConfigPathCursor {
 public:
  explicit ConfigPathCursor(std::string_view path) { Set(path); }
  void Set(std::string_view path);
  bool HasNext() const { return next < segments.size(); }
  std::string_view Next() { return segments[next++]; }
  void DropParentSteps();  // ArgumentError when they lead out of the path

 private:
  std::vector<std::string_view> segments;
  std::size_t next = 0;
};

/// A folder of the configuration; its document is what the folder's files say together.
class ConfigNode : public std::enable_shared_from_this<ConfigNode> {
 public:
  ConfigNode() = default;
  explicit ConfigNode(std::string name) : Name(std::move(name)) {}

  const std::string Name;             // empty for a root
  std::shared_ptr<ConfigData> Value;  // none for a folder without files
  bool HasValue() const { return Value != nullptr; }

  std::shared_ptr<ConfigNode> GetChild(std::string_view path);  // none when there is none, or for an empty path
  ConfigNode& GetOrCreateChild(std::string_view path);          // itself for an empty path
  std::vector<std::shared_ptr<ConfigNode>> Children() const { return children.Values(); }

  /// Adds what is missing here. Where both have a document, this one's stays.
  void Merge(const std::shared_ptr<ConfigNode>& other);
  void AddChild(const std::string& name, std::shared_ptr<ConfigNode> node);

 private:
  OrderedMap<std::string, std::shared_ptr<ConfigNode>> children;
};

/// The configuration as it was loaded at start, with what the server added.
struct ConfigRoot {
  static std::shared_ptr<ConfigNode>& Current();
};

}  // namespace game
