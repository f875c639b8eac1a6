/*
 * Times the update of a Detour crowd of 200 agents on a mesh of one square polygon. An agent that
 * has arrived or has no target gets a new random one just before the update, so the crowd keeps
 * moving. These requests are part of the timed step.
 */
#include <recastnavigation/DetourCrowd.h>
#include <recastnavigation/DetourNavMeshBuilder.h>

#include <array>
#include <cmath>
#include <random>

#include "step_times.h"

namespace {

constexpr unsigned short kSide = 64;

// One open square.
bool InitGround(dtNavMesh& mesh) {
  const unsigned short corners[] = {0, 0, 0, 0, 0, kSide, kSide, 0, kSide, kSide, 0, 0};
  // The first four entries are the corner indices. The other four are the neighbors across each
  // edge, where 0xffff marks a border.
  const unsigned short polygon[] = {0, 1, 2, 3, 0xffff, 0xffff, 0xffff, 0xffff};
  // Must not be 0, or the default query filter would refuse the polygon.
  const unsigned short flags = 1;
  const unsigned char area = 0;
  dtNavMeshCreateParams params{};
  params.verts = corners;
  params.vertCount = params.nvp = 4;
  params.polys = polygon;
  params.polyFlags = &flags;
  params.polyAreas = &area;
  params.polyCount = 1;
  params.bmax[0] = params.bmax[2] = kSide;
  // With a cell size of 1 the integer corners are also world coordinates. The lower bounds stay 0
  // from the initializer.
  params.bmax[1] = params.cs = params.ch = params.walkableClimb = 1;
  params.walkableHeight = 2;
  params.walkableRadius = 0.5f;
  unsigned char* data = nullptr;
  int size = 0;
  // The flag hands the data over to the mesh, which frees it.
  return dtCreateNavMeshData(&params, &data, &size) && dtStatusSucceed(mesh.init(data, size, DT_TILE_FREE_DATA));
}

// What a battle's step is measured beside: as many agents, who only walk through each other.
void DetourCrowdStep(benchmark::State& state) {
  constexpr int kAgents = 200;
  // Declared before the crowd, which keeps a pointer to it.
  dtNavMesh mesh;
  dtCrowd crowd;
  if (!InitGround(mesh) || !crowd.init(kAgents, 0.5f, &mesh)) return state.SkipWithError("no navigation mesh");

  std::minstd_rand random(1);
  // Whole coordinates from 2 to 61, clear of the borders by more than an agent's radius.
  const auto somewhere = [&] { return std::array{2.0f + random() % (kSide - 4), 0.0f, 2.0f + random() % (kSide - 4)}; };
  dtCrowdAgentParams agent{};
  agent.radius = 0.5f;
  agent.height = 1.8f;
  agent.maxSpeed = 6;
  agent.maxAcceleration = 20;
  agent.collisionQueryRange = 6;
  agent.pathOptimizationRange = 15;
  agent.separationWeight = 2;
  agent.updateFlags = DT_CROWD_ANTICIPATE_TURNS | DT_CROWD_OBSTACLE_AVOIDANCE | DT_CROWD_SEPARATION;
  for (int i = 0; i < kAgents; ++i) crowd.addAgent(somewhere().data(), &agent);

  TimeSteps(state, kAgents, [&] {
    for (int i = 0; i < kAgents; ++i) {
      const dtCrowdAgent& a = *crowd.getAgent(i);
      const bool arrived = std::hypot(a.npos[0] - a.targetPos[0], a.npos[2] - a.targetPos[2]) < 2;
      if (arrived || a.targetState == DT_CROWDAGENT_TARGET_NONE) {
        // The agent's own polygon can serve as the target's, because the mesh has only this one.
        crowd.requestMoveTarget(i, a.corridor.getFirstPoly(), somewhere().data());
      }
    }
    // In seconds, the same 33 ms as a step of the battle.
    crowd.update(0.033f, nullptr);
  });
}
BENCHMARK(DetourCrowdStep)->Iterations(10'000)->Unit(benchmark::kMicrosecond);

}  // namespace
