#pragma once

namespace QuarnCore::Client {

// Gives the living engine what scripts stand on: the adapter with all the client's classes, the data tables under
// "Data/" and the template loader. They end with the engine, after its scene objects.
void StartScriptServices();

}  // namespace QuarnCore::Client
