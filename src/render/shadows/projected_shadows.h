#pragma once

#include "framework/entity.h"
#include "framework/event.h"
#include "render/shadows/shadow_atlas.h"

namespace game {

/// The shape of an entity's shadow. The entity also has ShadowCasterSettings.
struct ShadowCasterGroup : PlainComponent, ShadowShape {
  static void AddCasterGroup(IEntity& entity, const Ref<Transform>& rootA, const Ref<Transform>& rootB);
};
struct ShadowProjectorRecord : PlainComponent, ShadowProjection {};

/// On a vehicle: the alpha of its shadow while the model is fully visible.
struct ShadowStrengthComponent : PlainComponent {
  float Value = 0.5f;
  FIELDS(PlainComponent, Value)
};

/// On the root of a caster whose shape includes a model that is created at run time.
class ShadowCasterMount : public Behaviour, public IComponent {
 public:
  Ref<Transform> Reference;  // pose of the model, relative to the root
  FIELDS(Behaviour, Reference)
};
/// The model that a ShadowCasterMount waits for.
class ShadowModelComponent : public Behaviour, public IComponent {
 public:
  Ref<Transform> Model;
  FIELDS(Behaviour, Model)
};
struct ShadowPivotComponent : PlainComponent {
  Ref<Transform> Pivot;
};
/// To a caster, shortly after its model was mounted.
struct ShadowCasterReadyEvent : EcsEvent {};

/// A part of a caster that moves to its place when the model is mounted.
class ShadowAttachment : public Behaviour, public IComponent {
 public:
  Ref<GameObject> Parent;
  FIELDS(Behaviour, Parent)
};
/// On the mounted model: the root that it belongs to.
class ShadowPivotLink : public Behaviour, public IComponent {
 public:
  Ref<Transform> Pivot;
  FIELDS(Behaviour, Pivot)
};

/// The shape of the shadow of an object without an entity.
class ShadowCaster : public Behaviour, public ShadowShape {
 public:
  FIELDS(Behaviour)

  void Awake() override { InitFromSelf(); }
  bool InitFromSelf() { return Init({GetTransform()}); }
};
class ShadowProjectorComponent : public Behaviour, public ShadowProjection {
 public:
  FIELDS(Behaviour)
};

/// Next to a ShadowAtlas: draws the shadows of objects without an entity.
class ProjectedShadowRenderer : public Behaviour {
 public:
  std::vector<Ref<ShadowCasterSettings>> Casters;
  Ref<Camera> ViewCamera;
  FIELDS(Behaviour, Casters, ViewCamera)

  Ref<ShadowAtlas> Atlas;
  ShadowAtlas::Casters Visible;

  void Start() override;
  void LateUpdate() override;

 private:
  void CreateRecord(const ShadowCasterSettings& caster);
};

}  // namespace game
