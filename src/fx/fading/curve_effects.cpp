/*
 * The base class turns the time since activation into a curve value and hands it to Apply, where
 * each subclass sets its own property. Awake finds the component to change and gives it a starting
 * value before the first Update.
 */
#include "fx/fading/curve_effects.h"

#include "fx/vehicle_model/hub/hub_fades.h"
#include "platform/graphics/renderer.h"

namespace game {

REGISTER(AudioVolumeCurve);
REGISTER(ScaleCurve);
REGISTER(MaterialFloatCurve);
REGISTER(LightIntensityCurve);
REGISTER(ShadowedLightIntensityCurve);

void CurveEffect::OnEnable() {
  StartTime = Time::Now();
  Playing = true;
}
void CurveEffect::Update() {
  const float elapsed = Time::Now() - StartTime;
  // Applied before the check for the end, so the last step, at or past 1, still reaches the
  // property before Playing turns off.
  if (Playing) Apply(Curve.Evaluate(elapsed / Duration));
  if (elapsed < Duration) return;
  if (Loop) {
    StartTime = Time::Now();
  } else {
    Playing = false;
  }
}

void AudioVolumeCurve::Awake() {
  Source = GetComponent<AudioSource>();
  BaseVolume = Source->Volume();
  Source->SetVolume(Curve.Evaluate(0));
}

void ScaleCurve::Awake() {
  Target = GetTransform();
  BaseScale = Target->LocalScale();
  Target->SetLocalScale({});
  Projector = GetComponent<platform::Projector>();
}
void ScaleCurve::OnEnable() {
  CurveEffect::OnEnable();
  // An object that is activated again would otherwise show its last size until the first Update.
  Target->SetLocalScale({});
}
void ScaleCurve::Apply(float value) {
  Target->SetLocalScale(BaseScale * (value * Scale));
  if (Projector) Projector->OrthographicSize = value * Scale;
}

void MaterialFloatCurve::Awake() {
  TakeMaterial();
  const PropertyId property = NameOf(Property);
  if (!Material || !Material->HasProperty(property)) return;
  propertyId = property.Id;
  // Read before Apply overwrites it, because OnDisable needs the original. Without the property,
  // Ready stays false and Apply does nothing.
  InitialValue = Material->GetFloat(property);
  Ready = true;
  Apply(Curve.Evaluate(0));
}
void MaterialFloatCurve::TakeMaterial() {
  if (!UseSharedMaterial) {
    Material = EffectMaterialOf(*this);
  } else if (Ref<Renderer> renderer = GetComponent<Renderer>()) {
    Material = renderer->SharedMaterial();
  } else if (Ref<Projector> projector = GetComponent<Projector>()) {
    Material = projector->Material;
  }
}
void MaterialFloatCurve::OnEnable() {
  CurveEffect::OnEnable();
  Apply(Curve.Evaluate(0));
}
void MaterialFloatCurve::Apply(float value) {
  if (Ready) Material->SetFloat(propertyId, value * Scale);
}
void MaterialFloatCurve::OnDisable() {
  // Other objects may use the shared material, so it gets its old value back. A copy needs no such
  // care and is destroyed in OnDestroy.
  if (UseSharedMaterial && Ready) Material->SetFloat(propertyId, InitialValue);
}
void MaterialFloatCurve::OnDestroy() {
  if (!UseSharedMaterial && Material) DestroyImmediate(Material);
  Material = nullptr;
}

void LightIntensityCurve::Awake() {
  Light = GetComponent<platform::Light>();
  Light->Intensity = Curve.Evaluate(0);
}
void ShadowedLightIntensityCurve::Apply(float value) {
  LightIntensityCurve::Apply(value);
  Light->Shadows = CastShadows ? LightShadows::Soft : LightShadows::None;
}

}  // namespace game
