// The headers for what surfaces are made of: materials, shaders and textures.
#pragma once
#include "engine/graphics/material.h"
#include "engine/graphics/render_texture.h"
#include "engine/graphics/shader.h"
#include "engine/graphics/texture.h"
