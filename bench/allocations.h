#pragma once
// How often memory was allocated since the program began: what runs in every frame should not do it at all.

long Allocations();
