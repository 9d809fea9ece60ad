#pragma once

#include "services/boot/load_step.h"
#include "services/config/config_folder.h"

namespace game {

/// Selects variants of the configuration: the tag "de" adds the files "config_de.yml".
struct IConfigTagProvider {
  virtual std::string Tag() const = 0;

 protected:
  ~IConfigTagProvider() = default;
};

struct BootConfigFailedEvent : EcsEvent {};

/// Loads the installed configuration twice: first without variants, then with the variants for the tags of the object's
/// components.
class BootConfig : public LoadStep {
 public:
  static inline Injected<IConfigProvider> ConfigProvider;

  void Load();
  std::optional<std::vector<std::string>> CollectTags() const;  // nullopt if no component provides a tag
  void ReadIntSetting();                                        // the stall timeout of downloads

 protected:
  void Run() override { Load(); }
};

}  // namespace game
