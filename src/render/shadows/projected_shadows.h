#pragma once

#include "framework/entity.h"
#include "framework/event.h"
#include "render/shadows/shadow_atlas.h"

namespace game {

/// The shape of an entity's shadow; the entity has ShadowCasterSettings as well.
struct ShadowCasterGroup : PlainComponent, ShadowShape {
  static void AddCasterGroup(IEntity& entity, const Ref<Transform>& rootA, const Ref<Transform>& rootB);
};
struct ShadowProjectorRecord : PlainComponent, ShadowProjection {};

/// On a vehicle: the alpha of its shadow while all of its model is there.
struct ShadowStrengthComponent : PlainComponent {
  float Value = 0.5f;
  FIELDS(PlainComponent, Value)
};

/// On the root of a caster that gets a further model at run time.
class ShadowCasterMount : public Behaviour, public IComponent {
 public:
  Ref<Transform> Reference;  // where the model goes, in the root's space
  FIELDS(Behaviour, Reference)
};
/// That model.
class ShadowModelComponent : public Behaviour, public IComponent {
 public:
  Ref<Transform> Model;
  FIELDS(Behaviour, Model)
};
struct ShadowPivotComponent : PlainComponent {
  Ref<Transform> Pivot;
};
/// To a caster, a moment after its model was mounted.
struct ShadowCasterReadyEvent : EcsEvent {};

/// A part of a caster that goes to its place only then.
class ShadowAttachment : public Behaviour, public IComponent {
 public:
  Ref<GameObject> Parent;
  FIELDS(Behaviour, Parent)
};
/// On the mounted model from then on.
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

/// Beside a ShadowAtlas: draws the shadows of such objects.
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
