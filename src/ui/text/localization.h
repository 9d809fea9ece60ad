#pragma once

#include "framework/framework.h"
#include "framework/injected.h"

namespace game {

class IConfigProvider;

/// Texts of the current language by their keys. Every look-up asks the configuration anew.
struct Localization {
  static constexpr std::string_view TableName = "localization";
  static std::string Get(std::string_view key);  // empty for an unknown key

  static inline Injected<IConfigProvider> Provider;
};

/// A key that a view keeps in place of its text.
struct LocalizedKey {
  std::string Key;
  RECORD(Key)

  std::string Text() const;  // "\n" in the table is a line break
  static std::string Resolve(const LocalizedKey& key) { return key.Text(); }
};

/// Base of labels that show a value.
class LabelBehaviourBase : public Behaviour {
 public:
  std::string DefaultText = "-";
  FIELDS(Behaviour, DefaultText)
};

}  // namespace game
