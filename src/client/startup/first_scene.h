#pragma once

namespace QuarnCore::Client {

// Loads the first scene into the living engine, which starts the client with its next frame: the packaged object
// template "FirstScene", or without one a scene of the start-up object and the asset layer alone. An
// InvalidOperationError names one of these that the template lacks.
void LoadFirstScene();

}  // namespace QuarnCore::Client
