#pragma once

class Camera;
class RenderList;

/// Puts what drifts through the air of the current place into a picture. It has no state: time says where everything is.
void AddAir(RenderList& list, const Camera& camera);
