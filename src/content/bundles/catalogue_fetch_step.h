#pragma once

#include "services/boot/load_step.h"

namespace game {

class BundleCatalog;

struct CatalogueFailedEvent : EcsEvent {};

/// Reads the catalogue of the bundles from the installation and makes the entity that all content hangs on.
class CatalogueFetchStep : public LoadStep {
 public:
  bool UseEmptyCatalogue = false;
  FIELDS(LoadStep, UseEmptyCatalogue)
  std::shared_ptr<IEntity> BundleEntity;

  void Update() override;
  static std::shared_ptr<BundleCatalog> ParseCatalogue(std::span<const std::uint8_t> bytes);  // FormatError

  /// The systems that load content. Start-up calls it before the engine runs.
  static void RegisterSystems();

  static constexpr std::string_view InstallFolderMark = "{install}";  // in the address of the bundles

 protected:
  void Run() override;

 private:
  void Finish(std::shared_ptr<BundleCatalog> catalogue);
  void Fail(std::string_view why);
};

}  // namespace game
