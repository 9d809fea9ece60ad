#pragma once

#include "framework/component.h"
#include "framework/injected.h"
#include "framework/needs/config.h"
#include "framework/needs/text_source.h"

namespace game {

/// Fills the authored fields of a behaviour from the configuration. The fields of `CardPanel` are in the document
/// "texts/cardpanel", below the key "cardPanel". Subclasses call `RefreshNow` or `RefreshIfMissing` when they start.
class LocalizedTextSource : public Behaviour, public IComponent, public ITextSource {
 public:
  static inline Injected<IConfigProvider> ConfigProvider;

  std::string ExplicitPath, ExplicitKey;  // used if UsesDefaultPath or UsesDefaultKey is false
  FIELDS(Behaviour, ExplicitPath, ExplicitKey)

  bool Loaded() const override { return isLoaded; }
  void Refresh() override;  // throws ConfigNotFoundException or ConfigKeyMissingException
  void RefreshNow() { Refresh(); }
  void RefreshIfMissing() {
    if (!Loaded()) Refresh();
  }
  std::string DefaultPath() const;

  virtual std::string ConfigPath() const { return UsesDefaultPath() ? DefaultPath() : ExplicitPath; }
  virtual std::string ConfigKey() const;
  virtual bool UsesDefaultKey() const { return true; }
  virtual bool UsesDefaultPath() const { return true; }
  virtual std::string PathSuffix() const { return {}; }

 private:
  bool isLoaded = false;
};

}  // namespace game
