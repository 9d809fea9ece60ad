#pragma once

#include "framework/component.h"
#include "platform/graphics/material.h"
#include "platform/graphics/renderer.h"
#include "platform/graphics/shader.h"
#include "platform/physics/rigidbody.h"

namespace game {

/// On a vehicle's body: lets it fall to pieces that look like it. The pieces are made once and used again.
class DebrisBurst : public Behaviour, public IComponent {
 public:
  static constexpr float DefaultLifetime = 6, FadeDuration = 2;  // seconds
  static constexpr float StrongPushChance = 0.7f;

  Ref<GameObject> Template;  // objects with a body and a renderer each
  FIELDS(Behaviour, Template)
  Ref<GameObject> Clone;
  bool Prepared = false;

  DebrisBurst() { SetEnabled(false); }
  void Prepare();
  /// The push, in m/s, is what drives overlapping pieces apart. Without a shader they keep the vehicle's.
  void Launch(const Ref<GameObject>& parent, const Ref<Rigidbody>& velocitySource, const Ref<Renderer>& source,
              const Ref<Shader>& shader, float push);
  void Hide() { SetShown(false); }
  void Show() { SetShown(true); }
  void Detach();      // they are no part of the vehicle that comes back
  bool UpdateFade();  // false when their time is over

  void Update() override {
    if (!UpdateFade()) Hide();
  }
  void OnDestroy() override {
    if (Clone) Destroy(Clone);
  }

 private:
  struct Piece {
    Ref<Rigidbody> Body;
    Vector3 LocalPosition;
    Quaternion LocalRotation;
  };
  struct PieceLook {
    Ref<platform::Renderer> Renderer;
    std::string MaterialKey;
  };
  void SetShown(bool value);
  void ApplyMaterials(const Ref<Renderer>& source, const Ref<Shader>& shader);
  void BuildMaterialMap(const std::vector<Ref<Material>>& sources);
  void ThrowPieces(float push);

  Ref<Rigidbody> velocitySource;
  std::vector<Piece> pieces;
  std::vector<PieceLook> looks;
  std::vector<Ref<Material>> fadeMaterials;
  std::unordered_map<std::string, Ref<Material>> materialsByKey;
  float lastFade = -1, launchTime = 0;
};

/// Beside it: how the pieces look and fly.
class DebrisShaderComponent : public Behaviour, public IComponent {
 public:
  Ref<platform::Shader> Shader;
  FIELDS(Behaviour, Shader)
};
class DebrisPushComponent : public Behaviour, public IComponent {
 public:
  float PushSign = 0;  // below 0: gently
  FIELDS(Behaviour, PushSign)
};

}  // namespace game
