#pragma once
// Whether things in a room answer the finger that taps them. At a party everything stands still, so that nobody is carried off and nothing
// opens; but whoever taps a guest or a balloon there is answered, too.

bool TapsAreHeard();
