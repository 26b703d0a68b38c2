#pragma once

class Camera;
class RenderList;

/// Adds the environment's drifting leaves, sand or fireflies to the list. Stateless: positions depend on the time alone.
void AddAmbientParticles(RenderList& list, const Camera& camera);
