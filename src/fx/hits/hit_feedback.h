#pragma once

#include "battle/world/effects/surface_effects.h"
#include "framework/component.h"
#include "fx/screen/screen_effects.h"
#include "platform/audio/audio_source.h"
#include "platform/graphics/material.h"
#include "platform/graphics/renderer.h"

namespace game {

/// The renderer whose material changes when its entity is hit or changes sides.
struct RendererHolder : PlainComponent {
  Ref<platform::Renderer> Renderer;
  FIELDS(PlainComponent, Renderer)
};

/// On objects that fade with the distance to the viewer. Metres.
struct DistanceFade : Behaviour, IComponent {
  float Start = 0;  // opaque up to here
  float Range = 0;  // and gone so much farther
  FIELDS(Behaviour, Start, Range)

  /// Gives the opacity, and switches the renderer off with it.
  float Evaluate(const Vector3& object, const RendererHolder& shown, const Vector3& viewer) const;
};

/// An entity with a RendererHolder flashes when it is hit.
struct HitFlash {
  static constexpr float Duration = 1;  // seconds
  static constexpr Color FlashColor{1, 1, 1, 1};
  static inline const PropertyId ColorProperty = "_FlashColor", IntensityProperty = "_FlashIntensity";
};
struct FlashStart : PlainComponent {
  float StartTime = 0;  // on the game's clock
};

/// On vehicles: appears above them when they are hit.
class HitSpawnSettings : public Behaviour, public IComponent {
 public:
  Ref<GameObject> Prefab;
  float Lifetime = 2;       // seconds
  Vector3 Offset{0, 1, 0};  // metres
  FIELDS(Behaviour, Prefab, Lifetime, Offset)
};

/// On vehicles: when they are hit, and when they blow up.
class HitSoundHolder : public Behaviour, public IComponent {
 public:
  Ref<AudioSource> Hit, Explosion;  // the second one may be missing
  FIELDS(Behaviour, Hit, Explosion)
};
/// On weapons: by the surface where their shots end.
class SurfaceSoundHolder : public Behaviour, public IComponent {
 public:
  Ref<AudioSource> First, Second;  // for the kinds 1 to 3, and for 4 and 5
  FIELDS(Behaviour, First, Second)
};
/// On weapons: while the trigger is held.
class HeldTriggerSound : public Behaviour, public IComponent {
 public:
  Ref<AudioSource> Source;
  FIELDS(Behaviour, Source)
};

/// The material shows whose side an object is on; ghosts of the second side have one of their own.
class TemporaryMaterialSettings : public Behaviour, public IComponent {
 public:
  Ref<Material> MaterialA, MaterialB, MaterialC;
  FIELDS(Behaviour, MaterialA, MaterialB, MaterialC)
};

/// Four prepared objects below an entity's model. Whoever shows them needs not hide them: a hit does.
class EffectObjectSetSettings : public Behaviour, public IComponent {
 public:
  Ref<GameObject> First, Second, Third, Fourth;  // prefabs
  FIELDS(Behaviour, First, Second, Third, Fourth)
};
struct EffectObjectSet : PlainComponent {
  Ref<GameObject> First, Second, Third, Fourth;
  FIELDS(PlainComponent, First, Second, Third, Fourth)
};

/// Gives a glow the colour that belongs to a surface.
class IndexedValueCopy : public Behaviour {
 public:
  std::vector<Color> Values;  // by the kind of the surface
  Ref<MaterialColorFader> Target;
  Ref<SurfaceEffectVariant> Source;
  FIELDS(Behaviour, Values, Target, Source)

  void Run() { Target->BaseColor = At(Values, Source->Kind); }
};

}  // namespace game
