/*
 * Computes where a point of a flat canvas lies once the canvas is bent, by turning its share of
 * the width or height into an angle around an axis or a centre.
 */
#include "extras/ui/curved/curve_math.h"

namespace game {

Vector3 CurvedSurface::OnCylinder(const Vector3& p) const {
  // With a width of 100 and an angle of 90, X = 50 gives a turn of 45 degrees. In the middle the
  // turn is 0 and the point keeps its Z.
  float turn = p.X / Size.X * Angle * CurveMath::DegreesToRadians, distance = p.Z + Radius;
  return {distance * std::sin(turn), p.Y, p.Z + distance * std::cos(turn) - distance};
}

Vector3 CurvedSurface::OnVerticalCylinder(const Vector3& p) const {
  float turn = p.Y / Size.Y * Angle * CurveMath::DegreesToRadians, distance = p.Z + Radius;
  return {p.X, distance * std::sin(turn), p.Z + distance * std::cos(turn) - distance};
}

Vector3 CurvedSurface::OnRing(const Vector3& p) const {
  // The Y that maps to the inner radius: the lower edge, or the upper one if the ring is flipped.
  float edge = Size.Y / 2 * (RingFlipped ? 1.0f : -1.0f);
  float distance = CurveMath::Remap(p.Y, edge, -edge, InnerRadius, OuterRadius);
  float turn =
      CurveMath::Remap(p.X / Size.X, -0.5f, 0.5f, Mathf::Pi / 2, Angle * CurveMath::DegreesToRadians + Mathf::Pi / 2);
  return {std::cos(turn) * distance, std::sin(turn) * distance, p.Z};
}

Vector3 CurvedSurface::OnSphere(const Vector3& p, float distance, float centre) const {
  float side = CurveMath::Remap(p.X / Size.X, -0.5f, 0.5f, -Angle / 2, Angle / 2) * CurveMath::DegreesToRadians;
  // Measured from the lower pole: a vertical angle of 90 runs from 45 to 135 degrees, with the
  // middle at 90.
  float height = CurveMath::Remap(p.Y / Size.Y, -0.5f, 0.5f, (180 - VerticalAngle) / 2, (180 + VerticalAngle) / 2) *
                 CurveMath::DegreesToRadians;
  return {std::sin(height) * std::sin(side) * distance, -std::cos(height) * distance,
          std::sin(height) * std::cos(side) * distance - centre};
}

}  // namespace game
