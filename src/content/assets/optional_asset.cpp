/*
 * Checks names against the catalogue and passes the known ones on as an OwnedAssetRequest event on
 * the owner.
 */
#include "content/assets/optional_asset.h"

#include "content/bundles/bundle_catalog.h"
#include "framework/system.h"

namespace game {
namespace {

struct CatalogueNode : Node {
  Has<CatalogComponent> Content;
};

}  // namespace

bool OptionalAsset::IsKnown(const std::string& name, const IEntity& owner) {
  CatalogueNode* catalogue = IEngine::NodesOfType<CatalogueNode>().First();
  // Without a catalogue nothing can be ruled out, so every name counts as known and the request
  // goes ahead without a warning.
  if (!catalogue || catalogue->Content->Catalog->HasAsset(name)) return true;
  Log::LoggerOf<OptionalAsset>().Warn(FormatText("The catalogue has no \"{0}\" for {1}", name, owner.Name()));
  return false;
}

void OptionalAsset::Request(IEntity& owner, const std::string& name, const ClassInfo& answer) {
  if (!IsKnown(name, owner)) return;
  OwnedAssetRequest request;
  request.Name = name;
  request.ComponentType = &answer;
  owner.ScheduleEvent(request);
}

}  // namespace game
