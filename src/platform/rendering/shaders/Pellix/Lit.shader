// Surfaces of the world, with a lightmap or ambient light, the sun and its shadows, and fog.
texture _MainTex 1
float _Tiling 1
color _Color 1
float _Reflectivity 0

[pass]
void main() {
  vec4 color = texture(_MainTex, Coordinates * _Tiling) * Tint * _Color;
  vec3 normal = normalize(Side);
  float slant = max(dot(normal, LightDirection.xyz), 0.0);
  float sunlight = GetSunlight(Place, normal);
  vec3 light;
  if (Surface.x > 0.5) {
    // The lightmap includes the sun, so a shadow subtracts the sun's share.
    vec3 lost = LightColor.rgb * slant * (1.0 - sunlight);
    light = max(texture(Lightmap, LightmapCoordinates).rgb * 2.0 - lost, vec3(0.0));
  } else {
    light = GetAmbient(normal) + LightColor.rgb * slant * sunlight;
  }
  vec3 lit = color.rgb * light;
#if LOD >= 200
  if (_Reflectivity > 0.0) {
    vec3 mirrored = texture(Reflection, reflect(Place - Eye.xyz, normal)).rgb * Surface.z;
    lit = mix(lit, mirrored, _Reflectivity);
  }
#endif
  FragmentColor = vec4(AddFog(lit, Place), color.a);
}
