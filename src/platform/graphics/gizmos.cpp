/*
 * Turns each gizmo call into one record of kind Gizmo in the DrawLog. The public functions differ
 * only in their label, colour and what they put into the two points; Draw adds the record.
 */
#include "platform/graphics/gizmos.h"

#include "platform/graphics/draw_log.h"

namespace platform {
namespace {

void Draw(const char* label, std::vector<Vector3> points, const Color& color) {
  DrawLog::Add({.Kind = DrawKind::Gizmo, .Label = label, .Points = std::move(points), .Color = color});
}

}  // namespace

void Gizmos::DrawCube(const Vector3& center, const Vector3& size) { Draw("Cube", {center, size}, Color); }
void Gizmos::DrawWireCube(const Vector3& center, const Vector3& size) { Draw("WireCube", {center, size}, Color); }
// The second point carries the radius in X, so a sphere of radius 2 is logged as its centre and
// {2, 0}.
void Gizmos::DrawSphere(const Vector3& center, float radius) { Draw("Sphere", {center, {radius, 0}}, Color); }
void Gizmos::DrawWireSphere(const Vector3& center, float radius) { Draw("WireSphere", {center, {radius, 0}}, Color); }
void Gizmos::DrawLine(const Vector3& from, const Vector3& to) { Draw("Line", {from, to}, Color); }
void Gizmos::DrawLine(const Vector3& from, const Vector3& to, const platform::Color& color, float seconds,
                      bool depthTest) {
  Draw("Line", {from, to}, color);
}

}  // namespace platform
