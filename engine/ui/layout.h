#pragma once
// Brings every element of the shown canvases to its place. A canvas in which nothing changed is only looked at.

namespace engine {

void LayOutCanvases();
// How often a canvas had to be arranged since the program started: stands still while the interface does.
int ArrangedCount();

}  // namespace engine
