#pragma once
// How a frame's picture comes about, for the engine's own modules; ExpectView is for everybody. In stage Draw the cameras
// record the world (order 0), the interface its screen canvases (order 10), and at order 100 everything is painted and shown.
//
//   AT_STAGE(Draw, 10, [] {
//     DrawList& list = BeginScreen({{0, 0}, {1920, 1080}}, 1);
//     ... graphic.Build(list) ...
//   });
//
// What stands in the world, a world canvas for example, is a Renderer: it is sorted with the others and drawn by each
// camera that sees its layer.

#include "engine/draw/draw_list.h"
#include "engine/draw/renderer.h"

namespace engine {

// From here on positions are canvas units: `area` of the canvas's plane fills the window; z is ignored. `artPixel` is
// the length of one art pixel in these units (for the width of outlines).
DrawList& BeginScreen(const Box2& area, float artPixel = 1);

// Whether `a` is drawn over `b` where both are seen: what a finger touches first. Works headless.
bool IsDrawnOver(const Renderer& a, const Renderer& b);

// Draws an object with everything below it into a texture made by Texture::ForDrawing, cleared before. `area` is seen
// from the front (x and y of the world).
void DrawInto(Texture& target, Object& subtree, const Box2& area);

// The camera will soon look from there: by then what it sees is on the card.
void ExpectView(Vec3 from);

}  // namespace engine
