#pragma once

/// The large pictures of places: "picture:arizona" is the stage assets/templates/pictures/arizona.xml, drawn once by the camera
/// that stands there.
namespace PictureStages {
/// From now on images know them.
void Supply();
}
