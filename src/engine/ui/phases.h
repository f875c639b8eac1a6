#pragma once

namespace QuarnCore::Engine::Ui {

// The toolkit's two places in a frame. Both cost next to nothing while there is nothing to do.

// Hands the frame's input to the canvases, and what they leave to the widgets.
void DeliverInput();
// Timers, transitions, and the creations that were put off.
void Advance();

}  // namespace QuarnCore::Engine::Ui
