#pragma once

#include "services/boot/load_step.h"

namespace game {

class BundleCatalog;

struct CatalogueFailedEvent : EcsEvent {};

/// Reads the catalogue of bundles from the installation, and creates the content entity.
class CatalogueFetchStep : public LoadStep {
 public:
  bool UseEmptyCatalogue = false;
  FIELDS(LoadStep, UseEmptyCatalogue)
  std::shared_ptr<IEntity> BundleEntity;

  void Update() override;
  static std::shared_ptr<BundleCatalog> ParseCatalogue(std::span<const std::uint8_t> bytes);  // throws FormatError

  /// Registers the systems that load content. The start-up calls this function before the engine runs.
  static void RegisterSystems();

  // Placeholder for the installation folder in the address of the bundles.
  static constexpr std::string_view InstallFolderMark = "{install}";

 protected:
  void Run() override;

 private:
  void Finish(std::shared_ptr<BundleCatalog> catalogue);
  void Fail(std::string_view why);
};

}  // namespace game
