#pragma once

#include "content/pictures/sprite_by_key_image.h"
#include "framework/component.h"
#include "framework/entity.h"
#include "framework/event.h"
#include "net/protocol/shared_marker.h"
#include "platform/audio/audio_source.h"
#include "platform/graphics/renderer.h"

namespace game {

// A player can put a mark on the wall in front of the gun. Each mark is an entity in the group of its vehicle.

/// What a mark looks like. Sent by the server.
struct MarkLookComponent : PlainComponent, SharedMarker {
  std::string IconKey;
  int Type = 1;  // 1 to 3: selects the frame around the icon
  FIELDS(PlainComponent, IconKey, Type)
};

/// Where a mark was put last. The server sends it to the other players.
struct ImpactMarkPlacement : PlainComponent, SharedMarker {
  Vector3 Origin, Direction, Up;
  FIELDS(PlainComponent, Origin, Direction, Up)
};

/// To a mark, when its player presses the key.
struct MarkRequestEvent : EcsEvent {};

/// To a mark: puts it where this ray ends.
struct MarkEvent : EcsEvent {
  Vector3 Origin, Direction, Up;
  FIELDS(EcsEvent, Origin, Direction, Up)

  MarkEvent() = default;
  MarkEvent(const Vector3& origin, const Vector3& direction, const Vector3& up)
      : Origin(origin), Direction(direction), Up(up) {}
};

struct MarkThrottleEntry {
  std::shared_ptr<MarkEvent> Pending;
  float Time = 0;  // real time at which `Pending` is sent
};

/// Limits how often a mark can be put.
class ImpactMarkState : public Behaviour, public IComponent {
 public:
  FIELDS(Behaviour)
  std::map<std::string, MarkThrottleEntry> Throttle;
  float NextAllowedTime = 0;  // real time
};

struct MarkRecord : PlainComponent {
  Ref<GameObject> DecalObject;
  Ref<Renderer> DecalRenderer;  // set while a RendererRegistry contains the decal
};

/// On the prefab of a mark, next to its DecalSettings.
class MarkSound : public Behaviour, public IComponent {
 public:
  Ref<AudioSource> Source;  // a prefab
  FIELDS(Behaviour, Source)
};

/// The icon next to a vehicle that has put a mark.
class MarkMarker : public Behaviour {
 public:
  Ref<SpriteByKeyImage> Icon;
  Ref<GameObject> Frame1, Frame2, Frame3;
  FIELDS(Behaviour, Icon, Frame1, Frame2, Frame3)

  void OnDisable() override { HideFrames(); }  // called when the icon returns to its pool
  void HideFrames();
  void ShowFrame(int type);
};

/// On the hull of a vehicle that can put marks.
class MarkOwnerSettings : public Behaviour, public IComponent {
 public:
  int MaxCount = 10;
  std::int64_t LifetimeScale = 1;
  Ref<GameObject> EffectParent;
  Ref<MarkMarker> EffectPrefab;
  float EffectLifetime = 2;  // seconds
  FIELDS(Behaviour, MaxCount, LifetimeScale, EffectParent, EffectPrefab, EffectLifetime)
};

/// On the prefab of a mark: the colours that a mark can have.
class RandomColorList : public Behaviour {
 public:
  std::vector<Color> Colors;
  FIELDS(Behaviour, Colors)

  const Color& Pick() const { return Colors.at(Random::Range(0, static_cast<int>(Colors.size()))); }
};

struct PointRecordList {
  struct Record {
    Vector3 Point;
    std::array<std::int32_t, 3> Values{};
  };
  std::vector<Record> Records;
};

}  // namespace game
