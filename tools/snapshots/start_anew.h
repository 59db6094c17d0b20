#pragma once

// Ends the program as a player would, and runs it once more with the options it was started with.
void StartAnew();
