#pragma once

/// Large pictures of environments: "picture:arizona" is the template assets/templates/pictures/arizona.xml, rendered once by the
/// camera in it.
namespace PictureStages {
/// Makes these pictures available to `Image`.
void Register();
}
