/*
 * Declares the system that stands between owners and their asset requests, and between bundle
 * workers and the progress of the requests they serve.
 */
#pragma once

#include "content/bundles/bundle_jobs.h"
#include "framework/system.h"

namespace game {

struct AssetOwnerComponent;
struct AssetRequestComponent;
struct LoadedAssetComponent;
struct OwnedAssetRequest;

/// Requests assets for other entities, delivers them, and reports the progress of their bundles.
class AssetDeliverySystem : public EntityLookup {
 public:
  // Only requests made by RequestForOwner have an owner component. Other requests do not match, so
  // they keep their answer and are not deleted after it.
  struct AnswerNode : Node {
    Has<AssetOwnerComponent> Owner;
    Has<LoadedAssetComponent> Loaded;
  };
  struct ProgressNode : Node {
    Has<AssetRequestComponent> Request;
    Has<BundleProgressComponent> Progress;
  };
  // Matches once BundleLoadComponent::Begin has added both components, which is the moment to add
  // up the sizes.
  struct BeginningNode : Node {
    Has<BundleLoadComponent> Load;
    Has<BundleProgressComponent> Progress;
  };
  struct WorkerNode : Node {
    Has<BundleJobComponent> Job;
  };

  AssetDeliverySystem();
  void RequestForOwner(OwnedAssetRequest& request, Node& owner);
  void DeliverToOwner(ComponentAddedEvent& event, AnswerNode& request);

  void StartProgress(ComponentAddedEvent& event, BeginningNode& request);
  // Runs for each worker; `requests` are the nodes that share the worker's bundle load group.
  void UpdateProgress(FrameEvent& event, WorkerNode& worker,
                      Joined<BundleLoadGroupComponent, NodeList<ProgressNode>> requests);
  void CompleteProgress(BundlesLoadedEvent& event, ProgressNode& request);

 private:
  // Stores the share, which runs from 0 to 1, derives the loaded bytes from it and schedules the
  // event.
  void SetProgress(ProgressNode& request, float share);
};

}  // namespace game
