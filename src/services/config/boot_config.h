#pragma once

#include "services/boot/load_step.h"
#include "services/config/config_folder.h"

namespace game {

/// A component that asks for variants of the configuration: the tag "de" adds the files "config_de.yml".
struct IConfigTagProvider {
  virtual std::string Tag() const = 0;

 protected:
  ~IConfigTagProvider() = default;
};

struct BootConfigFailedEvent : EcsEvent {};

/// Loads the configuration that came with the game: first the plain files, then, when the tags of its object's
/// components are known, these with their variants.
class BootConfig : public LoadStep {
 public:
  static inline Injected<IConfigProvider> ConfigProvider;

  void Load();
  std::optional<std::vector<std::string>> CollectTags() const;  // none when nobody has any
  void ReadIntSetting();                                        // how long a download may be silent

 protected:
  void Run() override { Load(); }
};

}  // namespace game
