#pragma once

#include "framework/framework.h"
#include "framework/injected.h"

namespace game {

class IConfigProvider;

/// Finds the texts of the current language by their keys. Each call reads the configuration again.
struct Localization {
  static constexpr std::string_view TableName = "localization";
  static std::string Get(std::string_view key);  // empty for an unknown key

  static inline Injected<IConfigProvider> Provider;
};

/// Refers to a text of the current language by its key.
struct LocalizedKey {
  std::string Key;
  RECORD(Key)

  std::string Text() const;  // "\n" in the table is a line break
  static std::string Resolve(const LocalizedKey& key) { return key.Text(); }
};

/// Base class for labels that show a value.
class LabelBehaviourBase : public Behaviour {
 public:
  std::string DefaultText = "-";
  FIELDS(Behaviour, DefaultText)
};

}  // namespace game
